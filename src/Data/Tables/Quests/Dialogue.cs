namespace Orrin.Data.Tables;

/// <summary>What is said in a conversation, in a cutscene or in a tip.</summary>
public class DialogueTpl : ITemplate<string>
{
    public string No { get; set; } = "";

    /// <summary>The camera's position relative to the speaker; empty for the default view.</summary>
    public string CameraPos { get; set; } = "";
    public string CameraRot { get; set; } = "";

    /// <summary>If this and <see cref="NPCName"/> have a text, the NPC is introduced first.</summary>
    public string NickName { get; set; } = "";
    public string NPCName { get; set; } = "";
    public List<Talk> TalkDataList { get; set; } = [];

    public string GetKey() => No;
}

/// <summary>A sentence.</summary>
public class Talk
{
    public string Id { get; set; } = "";

    /// <summary>
    /// The speaker's name; empty for the player. "@Master" and "@Apprentice" are the two people of a mentoring.
    /// </summary>
    public string Name { get; set; } = "";

    /// <summary>Seconds until the next sentence can follow automatically.</summary>
    public float Time { get; set; }
    [TextKey] public string Content { get; set; } = "";

    /// <summary>The sentence for players of the second nation; empty if it is the same.</summary>
    [TextKey] public string Content1 { get; set; } = "";
    [KeyOf(typeof(SoundsData))] public string Sound { get; set; } = "";

    /// <summary>The player's possible answers, separated by colons.</summary>
    public string Options { get; set; } = "";

    /// <summary>The speaker's model in a tip; empty for the player's role.</summary>
    public string ShowModel { get; set; } = "";
    public string ShowCameraPos { get; set; } = "";
    public string ShowCameraRot { get; set; } = "";
}

[Asset("Dialogue")]
public class DialogueData : TemplateDict<string, DialogueTpl>;
