namespace Orrin.Packer.Sounds;

/// <summary>How a sound is made: which instruments play which notes.</summary>
internal sealed class SoundRecipe
{
    /// <summary>The length of a beat in seconds.</summary>
    public double Beat { get; init; } = 0.25;

    /// <summary>How much of a large room is heard, 0 to 1. Without it both sides sound the same.</summary>
    public float Room { get; init; }

    /// <summary>The end leads into the beginning: what rings on is heard there.</summary>
    public bool Loops { get; init; }

    public List<SoundPart> Parts { get; init; } = [];
}

/// <summary>One instrument and what it plays.</summary>
internal sealed class SoundPart
{
    /// <summary>The name of one of the <see cref="Instruments"/>.</summary>
    public string Play { get; init; } = "";

    /// <summary>
    /// Notes such as "D4 F#4+A4 . -", one a beat: "+" joins those that sound together, "." lets the last one go on, "-" rests, and "|" only
    /// divides. A number is a pitch in hertz.
    /// </summary>
    public string Notes { get; init; } = "";

    /// <summary>When it begins, in seconds.</summary>
    public double At { get; init; }

    public float Volume { get; init; } = 1;

    /// <summary>How many times the notes are played.</summary>
    public int Times { get; init; } = 1;

    /// <summary>How many semitones the pitch rises during a note. Some instruments ignore it.</summary>
    public float Slide { get; init; }

    /// <summary>−1 left, 1 right, in a sound with a room.</summary>
    public float Side { get; init; }
}
