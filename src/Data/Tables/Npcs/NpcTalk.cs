namespace Orrin.Data.Tables;

/// <summary>What an NPC says above its head.</summary>
public class NpcTalkTpl : ITemplate<string>
{
    [Derived] public string[] NpcTalkArr { get; set; } = [];
    [Derived] public string[] SpeNpcTalkArr { get; set; } = [];
    [KeyOf(typeof(NpcClientData), typeof(NpcFuncClientData))] public string NpcID { get; set; } = "";

    /// <summary>1 also talks unasked, 2 doesn't. It has no effect on NPCs that take turns.</summary>
    public short TalkType { get; set; }

    /// <summary>The average interval between two sentences, in seconds.</summary>
    public int TalkCD { get; set; }
    public int TalkHP { get; set; }

    /// <summary>2 takes turns with others.</summary>
    public int NpcType { get; set; }

    /// <summary>The keys of the sentences, with semicolons between them.</summary>
    [KeyOf(typeof(NpcTalkStringData))][Source] public string Talkdate { get; set; } = "";
    [Source] public string SpeTalkData { get; set; } = "";

    public string GetKey() => NpcID;

    public void Init()
    {
        if (Talkdate != "")
            NpcTalkArr = Talkdate.Split(';');
        if (SpeTalkData != "")
            SpeNpcTalkArr = SpeTalkData.Split(';');
    }
}

[Asset("NpcTalk")]
public class NpcTalkData : TemplateDict<string, NpcTalkTpl>;
