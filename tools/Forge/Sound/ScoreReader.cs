/*
 * Turns the text of a score into Score objects, ready to be performed. Read feeds the text line by
 * line to ReadLine, which stores settings until the first section header and from then on hands
 * each line that is no header to ReadPart. Lines with a bar sign go to a TuneReader, the others to
 * ReadDrums; both append strikes to the section's list for that part and return how many bars it
 * now has. Only after the last line are the bar counts checked and the sections joined into takes,
 * so settings and sections are shared by all the scores of one text.
 */
namespace Kiv.Forge.Sound;

/// <summary>
/// Reads scores. A score has settings, chords, figures and parts, and then sections with a line for
/// each part. `docs/sound.md` explains the notation.
/// </summary>
sealed class ScoreReader
{
    readonly Dictionary<string, int[]> _chords = [];
    readonly Dictionary<string, string> _figures = [];
    readonly Dictionary<string, Part> _parts = [];
    readonly Dictionary<string, Section> _sections = [];
    /// <summary>
    /// The bars read so far for a part in a section, which is also where its next line continues.
    /// Section is a record, but its dictionary compares by reference, so two sections with equal
    /// bar counts remain separate keys.
    /// </summary>
    readonly Dictionary<(Section, Part), int> _barsRead = [];

    /// <summary>
    /// A swing of 0.5 puts the second half of a beat exactly in the middle, so timing is even
    /// unless the score says otherwise.
    /// </summary>
    double _tempo = 120, _swing = 0.5;
    int _beats = 4, _stepsPerBeat = 4, _swingOf = 8;
    bool _loops = true;
    double _loud;
    readonly List<string[]> _orders = [], _others = [];
    /// <summary>
    /// Null until the first section header. It decides how ReadLine understands a line, so settings
    /// must stand above all sections.
    /// </summary>
    Section? _section;

    ScoreReader() { }

    int Steps => _beats * _stepsPerBeat;

    /// <summary>Returns a take for each order in which the sections can be played, and the pieces that use the same parts.</summary>
    public static IEnumerable<Score> Read(string name, string text)
    {
        var reader = new ScoreReader();
        int number = 0;
        foreach (var raw in text.Split('\n'))
        {
            // Blank and comment lines count too, so that the number in an error matches the text.
            number++;
            var line = raw.Split("//")[0].Trim();
            if (line == "")
                continue;
            try { reader.ReadLine(line); }
            catch (FormatException error) { throw new FormatException($"{name}:{number}: {error.Message}\n  {line}", error); }
        }
        reader.CheckLengths(name);
        var metre = new Metre(reader._tempo, reader._beats, reader._stepsPerBeat, reader._swingOf, reader._swing);
        Score Play(string piece, string[] order, int take) => new(piece, metre, reader._loops, order.Select(reader.Find)) { Take = take, Loud = reader._loud };
        // The list fixes the scores as single objects. A lazy query would build new ones on each
        // pass, and the links set below would be lost.
        var takes = reader._orders.Select((order, take) => Play(name, order, take)).ToList();
        foreach (var take in takes)
            take.Before = takes[(take.Take + takes.Count - 1) % takes.Count];
        // The other pieces get no Before, so each one counts as its own previous take.
        return takes.Concat(reader._others.Select(other => Play(other[0], other[1..], 0)));
    }

    (Section, int) Find(string name)
    {
        // A name may carry a transposition: "A+2" is section A, two semitones higher.
        var parts = name.Split('+');
        return (_sections[parts[0]], parts.Length > 1 ? int.Parse(parts[1]) : 0);
    }

    /// <summary>
    /// Sees only parts with lines of their own in a section. A part without a line is simply silent
    /// there, and one taken over by a copy was counted in the section it came from.
    /// </summary>
    void CheckLengths(string name)
    {
        foreach (var ((section, part), bars) in _barsRead)
            if (bars != section.Bars)
                throw new FormatException($"{name}: {part.Name} has {bars} bars in a section of {section.Bars}");
    }

    /// <summary>
    /// A header is either "[A] 8", with a number of bars, or "[B] = A", which copies a section that
    /// must come earlier. The copy has its own dictionary but shares the lists of strikes until
    /// ReadPart puts a new list in place of one.
    /// </summary>
    void ReadLine(string line)
    {
        var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words[0][0] == '[')
            _sections[words[0].Trim('[', ']')] = _section = words[1] == "="
                ? new Section(_sections[words[2]].Bars) { Lines = new(_sections[words[2]].Lines) }
                : new Section(int.Parse(words[1]));
        else if (_section != null)
            ReadPart(_section, words[0], line[words[0].Length..].Trim());
        else
            ReadSetting(words);
    }

    void ReadSetting(string[] words)
    {
        switch (words[0])
        {
            case "title" or "key" or "mood": break;
            case "tempo": _tempo = Numbers.Parse(words[1]); break;
            case "metre": (_beats, _stepsPerBeat) = (int.Parse(words[1]), int.Parse(words[3])); break;
            case "swing": (_swingOf, _swing) = (int.Parse(words[1]), Numbers.Parse(words[2])); break;
            case "loop": _loops = words[1] == "yes"; break;
            case "loud": _loud = Numbers.Parse(words[1]); break;
            case "play": _orders.Add(words[1..]); break;
            case "also": _others.Add(words[1..]); break;
            case "chord": _chords[words[1]] = [.. words[3..].Select(Key)]; break;
            case "figure": _figures[words[1]] = string.Join(' ', words[3..]); break;
            case "part": _parts[words[1]] = new Part(words[1], words[2], Numbers.Parse(words[3]), Numbers.Parse(words[4])); break;
            default: throw new FormatException($"unknown setting '{words[0]}'");
        }
    }

    /// <summary>
    /// The position in the string is the semitone above c, with spaces for the black keys. "a4"
    /// gives 9 + 12 * 5 = 69, and "bb3" gives 11 - 1 + 12 * 4 = 58.
    /// </summary>
    static int Key(string text)
    {
        int key = "c d ef g a b".IndexOf(text[0]), octave = 1;
        if (key < 0)
            throw new FormatException($"not a note: {text}");
        if (text[1] is '#' or 'b')
        {
            key += text[1] == '#' ? 1 : -1;
            octave = 2;
        }
        return key + 12 * (int.Parse(text[octave..]) + 1);
    }

    /// <summary>
    /// Reads a line of a part. A second line of the same part continues the first one. In a
    /// copied section, the new lines replace the old ones.
    /// </summary>
    void ReadPart(Section section, string name, string text)
    {
        if (!_parts.TryGetValue(name, out var part))
            throw new FormatException($"no such part: {name}");
        // Succeeds only for the first line of this part in this section. The new list keeps a
        // copied section from adding strikes to its source.
        if (_barsRead.TryAdd((section, part), 0))
            section.Lines[part] = [];
        int bar = _barsRead[(section, part)];
        _barsRead[(section, part)] = text.Contains('|') ? new TuneReader(this, section.Lines[part], bar).Read(text) : ReadDrums(section.Lines[part], bar, text);
    }

    /// <summary>
    /// Reads the drums, with one word for each bar and one sign for each step: x is a hit, X a strong one and o a soft
    /// one. *n plays the bar before it n times in all.
    /// </summary>
    int ReadDrums(List<Strike> line, int bar, string text)
    {
        string pattern = "";
        double loudness = 0.72;
        foreach (var word in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (TuneReader.Loudness.TryGetValue(word, out double other))
            {
                loudness = other;
                continue;
            }
            int times = 1;
            // The pattern has already been played once, so "*4" adds three more bars. It can't
            // reach back to an earlier line, because the pattern starts out empty.
            if (word[0] == '*')
                times = int.Parse(word[1..]) - 1;
            else
                pattern = word;
            if (pattern.Length != Steps)
                throw new FormatException($"bar {bar + 1} has {pattern.Length} steps instead of {Steps}");
            for (; times > 0; times--, bar++)
                for (int step = 0; step < Steps; step++)
                    if (pattern[step] != '.')
                        line.Add(new(bar * Steps + step, 1, [0], loudness * pattern[step] switch { 'X' => 1.25, 'o' => 0.5, _ => 1 }));
        }
        return bar;
    }

    /// <summary>Reads bars of notes, or of chords that are played by a figure.</summary>
    sealed class TuneReader(ScoreReader score, List<Strike> line, int bar)
    {
        public static readonly Dictionary<string, double> Loudness = new()
        {
            ["pp"] = .32, ["p"] = .44, ["mp"] = .56, ["mf"] = .68, ["f"] = .82, ["ff"] = .95,
        };

        string[]? _figure;
        /// <summary>
        /// These last for one line of text, since each line gets a new reader. A length stays in
        /// force until a note sets another; the first is a quarter of the bar.
        /// </summary>
        double _velocity = Loudness["mf"], _length = score.Steps / 4.0, _rampFrom;
        int _rampStart = -1;

        /// <summary>Returns the number of bars that the part now has.</summary>
        public int Read(string text)
        {
            foreach (var word in text[..text.IndexOf('|')].Split(' ', StringSplitOptions.RemoveEmptyEntries))
                if (Loudness.TryGetValue(word, out double velocity))
                    _velocity = velocity;
                else
                    _figure = score._figures.TryGetValue(word, out var figure) ? figure.Split(' ') : throw new FormatException($"no such figure: {word}");

            string before = "";
            foreach (var part in text[text.IndexOf('|')..].Split('|', StringSplitOptions.RemoveEmptyEntries))
            {
                var body = part.Trim();
                if (body == "")
                    continue;
                // Repeats the text and not the notes: a length or loudness left over from the
                // previous bar still applies. After "-" it gives another silent bar.
                before = body = body == "%" ? before : body;
                if (body != "-")
                    ReadBar(body);
                bar++;
            }
            return bar;
        }

        void ReadBar(string body)
        {
            var words = body.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            double step = 0;
            // With a figure, its words are what is played, and the words of the bar only name
            // chords.
            foreach (var word in _figure ?? words)
            {
                if (Loudness.TryGetValue(word, out double velocity))
                    EndRamp(velocity);
                else if (word is "<" or ">")
                    (_rampStart, _rampFrom) = (line.Count, _velocity);
                else
                {
                    ReadNote(word, words, step);
                    step += _length;
                }
            }
            // The tolerance allows rounded lengths: three notes of 5.333 steps make 15.999 and
            // fill a bar of 16.
            if (Math.Abs(step - score.Steps) > 0.01)
                throw new FormatException($"bar {bar + 1} has {step} steps instead of {score.Steps}: {body}");
        }

        void ReadNote(string word, string[] chords, double step)
        {
            var parts = word.Split(':');
            if (parts.Length > 1)
                _length = Numbers.Parse(parts[1]);
            var pitch = parts[0];
            double velocity = _velocity, gate = 0.94;
            bool slides = false;
            // Marks are taken off from the end, before any length: "c4!':2" is a strong, short c4
            // of two steps. The gate shortens only the sound, as ReadBar still moves on by the
            // full length.
            for (; pitch.Length > 1 && "!?'~".Contains(pitch[^1]); pitch = pitch[..^1])
                switch (pitch[^1])
                {
                    case '!': velocity *= 1.2; break;
                    case '?': velocity *= 0.66; break;
                    case '\'': gate = 0.45; break;
                    case '~': (slides, gate) = (true, 1); break;
                }
            if (pitch != "_")
                line.Add(new(bar * score.Steps + step, _length * gate, Keys(pitch, chords, step), velocity, slides));
        }

        int[] Keys(string pitch, string[] chords, double step)
        {
            if (_figure == null)
                return score._chords.TryGetValue(pitch, out var named) ? named : [.. pitch.Split('+').Select(Key)];
            // The chords share the bar equally. With two chords in 16 steps, step 8 gives 8 / 16 *
            // 2 = 1, the second chord.
            var name = chords[(int)(step / score.Steps * chords.Length)];
            if (!score._chords.TryGetValue(name, out var chord))
                throw new FormatException($"no such chord: {name}");
            // Digits count the chord's notes from 1 and go on an octave higher: in a chord of
            // three notes, 4 is the first one plus 12 semitones.
            return pitch == "x" ? chord : [.. pitch.Select(digit => chord[(digit - '1') % chord.Length] + 12 * ((digit - '1') / chord.Length))];
        }

        /// <summary>
        /// Ends a stretch that began with "&lt;" or "&gt;". Its notes become evenly louder or softer until they reach the new loudness.
        /// </summary>
        void EndRamp(double velocity)
        {
            // Dividing by the old loudness keeps each note's own accent. From p to f over four
            // strikes, the levels are 0.44, 0.535, 0.63 and 0.725, and the next strike has 0.82.
            // Without an open ramp the loop doesn't run, and only the loudness changes.
            for (int i = Math.Max(0, _rampStart); _rampStart >= 0 && i < line.Count; i++)
                line[i] = line[i] with
                {
                    Velocity = line[i].Velocity / _rampFrom * (_rampFrom + (velocity - _rampFrom) * (i - _rampStart) / (line.Count - _rampStart)),
                };
            (_rampStart, _velocity) = (-1, velocity);
        }
    }
}
