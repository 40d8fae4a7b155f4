namespace Kiv.Forge.Sound;

enum Wave { Sine, Tri, Saw, Pulse, Noise, String }

enum FilterKind { None, Lp, Hp, Bp }

/// <summary>
/// How a note's volume changes: it rises, stays, falls to a level, and ends. Decay and release are the times to fall by 60 dB.
/// </summary>
readonly record struct Envelope(double Attack, double Hold, double Decay, double Sustain, double Release);

/// <summary>A sound wave and its changes. Times are in milliseconds.</summary>
sealed class Layer
{
    public Layer(string line)
    {
        var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        Wave = Enum.Parse<Wave>(words[0], ignoreCase: true);
        foreach (var word in words.Skip(1))
            Read(word[..word.IndexOf('=')], word[(word.IndexOf('=') + 1)..], line);
    }

    public Wave Wave { get; }
    public double Gain { get; private set; } = 1;
    public double Delay { get; private set; }
    public double Cents { get; private set; }
    public double Pan { get; private set; }
    public Envelope Envelope { get; private set; } = new(2, 0, 300, 0, 60);
    public Glide Pitch { get; private set; } = new("1x");
    public double PulseWidth { get; private set; } = 0.5;
    public FilterKind Filter { get; private set; }
    public Glide Cutoff { get; private set; } = new("1x");
    public double Resonance { get; private set; } = 0.7;
    public double Drive { get; private set; }

    /// <summary>For a plucked string: the time to fall by 60 dB, and the softness of the finger from 0 to 1.</summary>
    public double Ring { get; private set; } = 900;
    public double Softness { get; private set; } = 0.4;

    public (double Ratio, double Index, double Time)? Modulation { get; private set; }
    public (double Frequency, double Cents, double Delay)? Vibrato { get; private set; }
    public (double Frequency, double Depth)? Tremolo { get; private set; }

    /// <summary>Repeats the sound at random moments within a time. Each copy differs by up to this many semitones.</summary>
    public (int Count, double Time, double Semitones)? Scatter { get; private set; }

    /// <summary>Repeats the sound at these semitones, one after the other.</summary>
    public (double[] Semitones, double Step)? Arpeggio { get; private set; }

    public int Copies => Scatter?.Count ?? Arpeggio?.Semitones.Length ?? 1;

    void Read(string name, string text, string line)
    {
        double[] Three() => Numbers.List(text) is { Length: 3 } list ? list : throw new FormatException($"'{name}' takes three numbers in: {line}");
        switch (name)
        {
            case "lvl": Gain = Numbers.Gain(Numbers.Parse(text)); break;
            case "at": Delay = Numbers.Parse(text); break;
            case "f": Pitch = new(text); break;
            case "c": Cents = Numbers.Parse(text); break;
            case "w": PulseWidth = Numbers.Parse(text); break;
            case "q": Resonance = Numbers.Parse(text); break;
            case "pan": Pan = Numbers.Parse(text); break;
            case "drive": Drive = Numbers.Parse(text); break;
            case "ring": Ring = Numbers.Parse(text); break;
            case "soft": Softness = Numbers.Parse(text); break;
            case "lp" or "hp" or "bp":
                Filter = Enum.Parse<FilterKind>(name, ignoreCase: true);
                Cutoff = new(text);
                break;
            case "env":
                var times = Numbers.List(text, '/');
                Envelope = times.Length == 5 ? new(times[0], times[1], times[2], times[3], times[4]) : new(times[0], times[1], times[2], 0, times[2]);
                break;
            case "fm": Modulation = (Three()[0], Three()[1], Three()[2]); break;
            case "vib": Vibrato = (Three()[0], Three()[1], Three()[2]); break;
            case "n": Scatter = ((int)Three()[0], Three()[1], Three()[2]); break;
            case "trem":
                var tremolo = Numbers.List(text);
                Tremolo = (tremolo[0], tremolo[1]);
                break;
            case "arp":
                var parts = text.Split(':');
                Arpeggio = (Numbers.List(parts[0], ','), Numbers.Parse(parts[1]));
                break;
            default: throw new FormatException($"unknown word '{name}' in: {line}");
        }
    }
}

/// <summary>An instrument or an effect. All its layers sound at the same time.</summary>
sealed class Recipe(string name, Dictionary<string, string> settings)
{
    public string Name { get; } = name;
    public List<Layer> Layers { get; } = [];

    public double Get(string setting, double otherwise) => settings.TryGetValue(setting, out var text) ? Numbers.Parse(text) : otherwise;

    public string GetText(string setting, string otherwise) => settings.GetValueOrDefault(setting, otherwise);

    public double[] GetList(string setting, char separator, double[] otherwise) =>
        settings.TryGetValue(setting, out var text) ? Numbers.List(text, separator) : otherwise;

    /// <summary>
    /// Reads the recipes. A line without indentation has the name and settings of a sound, and the indented lines below are its layers.
    /// </summary>
    public static Dictionary<string, Recipe> Read(string text)
    {
        var recipes = new Dictionary<string, Recipe>();
        Recipe? current = null;
        foreach (var raw in text.Split('\n'))
        {
            var line = raw.Split('#')[0].TrimEnd();
            if (line == "")
                continue;
            if (line[0] == ' ')
            {
                (current ?? throw new FormatException($"a layer before the first sound: {line}")).Layers.Add(new Layer(line));
                continue;
            }
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            current = new Recipe(words[0], words.Skip(1).Select(word => word.Split('=')).ToDictionary(pair => pair[0], pair => pair[1]));
            recipes.Add(current.Name, current);
        }
        return recipes;
    }
}
