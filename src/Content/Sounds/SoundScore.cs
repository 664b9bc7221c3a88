/*
 * Composes the game's effects and its music in code and writes each as an Ogg file. Effects maps a
 * file name to a function that lays notes on a new Tape, and Music builds one long looping Tape.
 * Write runs them in turn, calls Finish on each strip and hands the samples to OggFile. The keys
 * of Effects become the file names, so renaming a key renames the file.
 */
namespace Norvel.Content.Sounds;

/// <summary>All sounds of the game that are not voices, in C major pentatonic: wood, felt and small glass bells.</summary>
static class SoundScore
{
    /// <summary>
    /// Half tones above middle C, to be added up: A + Octave is 21, E - Octave is -8, and C + 2 *
    /// Octave is 24, which Tape turns into about 1046.5 Hz.
    /// </summary>
    const int C = 0, D = 2, E = 4, G = 7, A = 9, Octave = 12;

    /// <summary>Which note of the chord each half beat of a bar plays.</summary>
    static readonly int[] Figure = [0, 1, 2, 3, 2, 1, 3, 2];

    /// <summary>
    /// Functions and not finished tapes, because notes add up on a strip and Finish changes it:
    /// each call must start from silence. The number given to Tape is the length in seconds, and
    /// what rings on past it is cut. A marimba note lasts 1.2 seconds, so the second one of
    /// CorrectAnswer, struck at 0.12, is cut at 0.9 and relies on the fade in Finish to end without
    /// a click.
    /// </summary>
    static readonly Dictionary<string, Func<Tape>> Effects = new()
    {
        ["NormalClick"] = () => new Tape(0.15).Wood(0, C + 2 * Octave),
        ["NextClick"] = () => new Tape(0.18).Wood(0, E + 2 * Octave),
        ["BackClick"] = () => new Tape(0.18).Wood(0, A + Octave),
        ["MajorButtonClick"] = () => new Tape(0.2).Wood(0, C + 2 * Octave, 0.6).Felt(0, C, 0.2),
        ["WordDragEnd"] = () => new Tape(0.25).Wood(0, G + Octave, 0.4).Wood(0.06, C + 2 * Octave, 0.3),
        ["MatchItem"] = () => new Tape(0.6).Wood(0, C + 2 * Octave, 0.3).Marimba(0.03, E + Octave, 0.4),
        ["ChangeSkin"] = () => new Tape(1.2).Air(0, 0.35, 0.3, 0.15).Glass(0.12, C + 2 * Octave, 0.2).Glass(0.24, G + 2 * Octave, 0.2),
        ["ExerciseOpening"] = () => new Tape(1).Air(0, 0.3, 0.25, 0.12).Marimba(0.1, G, 0.4).Marimba(0.24, C + Octave, 0.45),
        ["ExerciseClosing"] = () => new Tape(0.9).Marimba(0, C + Octave, 0.4).Marimba(0.14, G, 0.35).Air(0.1, 0.3, 0.2, 0.1),
        ["CorrectAnswer"] = () => new Tape(0.9).Marimba(0, G, 0.5).Marimba(0.12, C + Octave, 0.55),
        ["CorrectAnswerQuick"] = () => new Tape(0.9).Marimba(0, E + Octave, 0.5).Marimba(0.11, A + Octave, 0.55),
        ["CorrectAnswerFull"] = () => Rise(new Tape(2.4)).Glass(0.52, C + 3 * Octave, 0.3),
        ["ChapterAccomplishment"] = () => Rise(new Tape(3.6)).Marimba(0.6, E + 2 * Octave, 0.45).Marimba(0.74, G + 2 * Octave, 0.45)
            .Glass(0.9, C + 3 * Octave, 0.28).Glass(1.1, G + 2 * Octave, 0.2).Glass(1.3, E + 3 * Octave, 0.2),
        ["WrongAnswerQuick"] = () => new Tape(0.9).Felt(0, G - Octave, 0.6),
        ["WrongTumbo1"] = () => new Tape(0.9).Felt(0, A - Octave).Felt(0.2, G - Octave, 0.4),
        ["WrongTumbo2"] = () => new Tape(0.9).Felt(0, E - Octave),
        ["WrongTumbo3"] = () => new Tape(0.9).Felt(0, G - Octave).Felt(0.22, E - Octave, 0.4),
        ["WrongTumbo4"] = () => new Tape(0.9).Felt(0, D - Octave).Wood(0.2, C + Octave, 0.15),
        ["WrongTumbo5"] = () => new Tape(0.9).Felt(0, C).Felt(0.18, A - Octave, 0.4),
        ["WrongTumbo6"] = () => new Tape(0.9).Felt(0, G - Octave, 0.5).Air(0.1, 0.3, 0.2, 0.08),
        ["MoneyPayment"] = () => new Tape(0.9).Glass(0, A + 3 * Octave, 0.2).Glass(0.07, E + 4 * Octave, 0.2).Wood(0, G + 3 * Octave, 0.1),
        ["CakeMachine"] = () => new Tape(0.9).Air(0, 0.09, 0.7, 0.2).Air(0.22, 0.09, 0.6, 0.16).Air(0.45, 0.09, 0.7, 0.2).Felt(0.6, C, 0.25),
        ["Star1"] = () => new Tape(1.4).Glass(0, C + 2 * Octave),
        ["Star2"] = () => new Tape(1.4).Glass(0, E + 2 * Octave),
        ["Star3"] = () => new Tape(1.8).Glass(0, G + 2 * Octave).Glass(0.08, C + 3 * Octave, 0.2),
        ["PopUp"] = () => new Tape(0.35).Air(0, 0.3, 0.35, 0.14),
        ["Sleep"] = () => new Tape(3.8).Air(0, 1.5, 0.25, 0.06).Air(1.9, 1.7, 0.18, 0.04),
    };

    public static void Write(string inFolder)
    {
        // Does nothing if the folder exists. It comes before the loop so that the encoder finds a
        // place for its first file.
        Directory.CreateDirectory(inFolder);
        foreach (var (name, effect) in Effects)
            OggFile.Write(Path.Combine(inFolder, name + ".ogg"), effect().Finish(), Tape.Rate, 3);
        OggFile.Write(Path.Combine(inFolder, "Music.ogg"), Music().Finish(), Tape.Rate, 2);
    }

    /// <summary>
    /// Lays four rising notes on the caller's strip and returns that same strip, so that more can
    /// be chained on. The last is struck at 0.38 and rings until 1.58 seconds, so the strip should
    /// be longer than that.
    /// </summary>
    static Tape Rise(Tape inTape) =>
        inTape.Marimba(0, C + Octave, 0.45).Marimba(0.12, E + Octave, 0.45).Marimba(0.24, G + Octave, 0.45).Marimba(0.38, C + 2 * Octave, 0.5);

    /// <summary>Sixteen calm bars: a soft walking figure, a bass every bar and a small tune that leaves room.</summary>
    static Tape Music()
    {
        // Seconds per beat at 76 beats a minute, about 0.789. A bar of four beats takes about 3.16
        // seconds.
        const double Beat = 60 / 76.0;
        // One chord for each bar, repeated every four bars. Each needs four notes, since Figure
        // picks them by 0 to 3, and the lowest comes first, since the bass plays it an octave
        // down.
        int[][] chords = [[C, G, C + Octave, E + Octave], [A - Octave, E, A, C + Octave], [D, A, D + Octave, G + Octave], [G - Octave, D, G, A]];
        (int Bar, double Beat, int Note)[] tune =
        [
            (0, 0, E), (0, 1.5, G), (0, 2, A), (1, 0, G), (1, 2, E), (2, 0, D), (2, 1.5, E), (2, 2, G), (3, 0, D),
            (4, 0, E), (4, 1.5, G), (4, 2, C + Octave), (5, 0, A), (5, 2, G), (6, 0, A), (6, 1.5, G), (6, 2, E), (7, 0, D),
            (9, 2, C + Octave), (10, 0, A), (10, 2, G), (11, 0, A), (12, 0, G), (12, 1, E), (12, 2, D), (13, 0, E), (14, 0, D), (14, 2, E), (15, 0, C),
        ];
        // Exactly 16 bars, about 50.5 seconds, so that the beat goes on evenly when the music
        // repeats. The last marimba note, at beat 63, rings some 0.4 seconds past the end and is
        // carried over to the start. Another number of bars has to change here and in the loop.
        var tape = new Tape(16 * 4 * Beat, true);
        for (var bar = 0; bar < 16; bar++)
        {
            var chord = chords[bar % 4];
            tape.Felt(bar * 4 * Beat, chord[0] - Octave, 0.22);
            // Every second bar leaves out its last half beat, for a short rest. Steps 0 and 4, the
            // first and third beats, are louder than the others.
            for (var step = 0; step < 8; step++)
                if (step != 7 || bar % 2 == 0)
                    tape.Marimba((bar * 4 + step * 0.5) * Beat, chord[Figure[step]], step % 4 == 0 ? 0.13 : 0.085);
        }

        // Bars and beats count from 0: (4, 2, C + Octave) sounds at beat 18, after about 14.2
        // seconds, and two octaves higher than written.
        foreach (var (bar, beat, note) in tune)
            tape.Glass((bar * 4 + beat) * Beat, note + 2 * Octave, 0.075);
        return tape;
    }
}
