namespace Kiv.Forge.Sound;

/// <summary>A note with times in seconds. Drums have the key 0. If From isn't 0, the pitch slides from that key.</summary>
sealed record Note(Part Part, double Start, double Length, int Key, double Velocity)
{
    public int From { get; init; }

    /// <summary>The note's place in its chord. Chords are played from the lowest note up, one note shortly after the other.</summary>
    public int Order { get; init; }
}

/// <summary>An instrument with its volume in decibels, and its place from left (-1) to right (1).</summary>
sealed record Part(string Name, string Instrument, double Level, double Pan);

/// <summary>The time of a piece: beats a minute, beats in a bar, steps in a beat, and how late the second half of a beat comes.</summary>
sealed record Metre(double Tempo, int Beats, int StepsPerBeat, int SwingOf, double Swing)
{
    public int Steps => Beats * StepsPerBeat;
    public double BarSeconds => 60 / Tempo * Beats;

    public double Seconds(double step)
    {
        double beat = step / StepsPerBeat, unit = SwingOf == 8 ? 1 : 0.5, whole = Math.Floor(beat / unit + 1e-9) * unit, part = (beat - whole) / unit;
        part = part < 0.5 ? part * 2 * Swing : Swing + (part - 0.5) * 2 * (1 - Swing);
        return (whole + part * unit) * 60 / Tempo;
    }

    /// <summary>
    /// The accent of a step. The first beat of a bar is the strongest, then come other beats, half beats and everything else.
    /// </summary>
    public double Accent(double step)
    {
        double part = step % StepsPerBeat;
        return step % Steps == 0 ? 1.05 : part == 0 ? 1 : part * 2 == StepsPerBeat ? 0.93 : 0.87;
    }
}

/// <summary>A piece of music as notes.</summary>
sealed class Score
{
    public Score(string name, Metre metre, bool loops, IEnumerable<(Section Section, int Semitones)> order)
    {
        (Name, Metre, Loops) = (name, metre, loops);
        foreach (var (section, semitones) in order)
        {
            foreach (var (part, line) in section.Lines)
                Add(part, line, Bars * metre.Steps, semitones);
            Bars += section.Bars;
        }
        Notes = [.. Notes.OrderBy(note => note.Start)];
    }

    public string Name { get; }

    /// <summary>The number of the take. Each take has the sections in another order.</summary>
    public int Take { get; init; }

    /// <summary>The take that is played before this one. If there is only one take, it repeats itself.</summary>
    public Score Before { get => field ?? this; set; }

    /// <summary>How many decibels louder this piece is than other music.</summary>
    public double Loud { get; init; }
    public Metre Metre { get; }
    public bool Loops { get; }
    public int Bars { get; }
    public double Seconds => Bars * Metre.BarSeconds;
    public List<Note> Notes { get; } = [];

    void Add(Part part, List<Strike> line, double firstStep, int semitones)
    {
        int last = 0;
        foreach (var strike in line)
        {
            double start = Metre.Seconds(firstStep + strike.Step), end = Metre.Seconds(firstStep + strike.Step + strike.Length);
            for (int i = 0; i < strike.Keys.Length; i++)
                Notes.Add(new(part, start, end - start, strike.Keys[i] == 0 ? 0 : strike.Keys[i] + semitones, strike.Velocity * Metre.Accent(strike.Step))
                    { From = strike.Slides ? last + semitones : 0, Order = i });
            last = strike.Keys[0];
        }
    }
}

/// <summary>Notes that begin together. Their time is counted in steps from the start of the section.</summary>
sealed record Strike(double Step, double Length, int[] Keys, double Velocity, bool Slides = false);

sealed record Section(int Bars)
{
    public Dictionary<Part, List<Strike>> Lines { get; init; } = [];
}
