namespace Orrin.Data.Tables;

/// <summary>The voices of an NPC or a partner, of which one is chosen by chance.</summary>
public class NpcSoundsTpl : ITemplate<string>
{
    public string Id { get; set; } = "";
    [KeyOf(typeof(SoundsData))] public string Sounds { get; set; } = "";
    [Derived] public string[] soundId { get; set; } = [];

    public string GetKey() => Id;

    public void Init() => soundId = Sounds.Split(',');
}

[Asset("NpcSounds")]
public class NpcSoundsData : TemplateDict<string, NpcSoundsTpl>;
