using Orrin.Framework;
using Orrin.Framework.Tools;

namespace Orrin.Data.Tables;

public class SoundTpl : ITemplate<string>
{
    public string Id { get; set; } = "";

    /// <summary>The path of the audio clip.</summary>
    public string clip { get; set; } = "";

    /// <summary>0 background music, 1 window sound, 4 role voice, all others sound from a place in the scene.</summary>
    public int type { get; set; }

    /// <summary>The number by which the code plays a window sound; -1 for none.</summary>
    public int index { get; set; }
    public string loop { get; set; } = "";
    public float volume { get; set; }
    public int minDistance { get; set; }
    public int maxDistance { get; set; }
    public string needCache { get; set; } = "";

    /// <summary>Seconds of silence between two repetitions of a looping sound, varied by up to a third; 0 for none.</summary>
    public int rest { get; set; }

    public bool Loop => loop == "TRUE";
    public bool NeedCache => needCache == "TRUE";

    public string GetKey() => Id;
}

[Asset("Sounds")]
public class SoundsData : TemplateDict<string, SoundTpl>
{
    private const int WindowSound = 1;

    /// <summary>The sounds of the windows by <see cref="SoundTpl.index"/>.</summary>
    [NotStored] public Dictionary<int, SoundTpl> UISounds { get; } = [];

    /// <summary>All other sounds by id.</summary>
    [NotStored] public Dictionary<string, SoundTpl> OtherSounds { get; } = [];

    public override void Init()
    {
        UISounds.Clear();
        OtherSounds.Clear();
        base.Init();
    }

    protected override void OnRowFinished(SoundTpl row)
    {
        if (row.type != WindowSound || row.index == -1)
            OtherSounds.Add(row.Id, row);
        else if (!UISounds.TryAdd(row.index, row))
            LogSystem.LogWarningFormat("The window sound {0} has the number {1} of another", row.Id, row.index);
    }
}
