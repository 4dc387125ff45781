/*
 * Holds ranks looked up by id. The demands are plain numbers that nothing here compares, and the
 * award stays unparsed text.
 */
namespace Orrin.Data.Tables;

public class TopMasterUnlock : ITemplate<int>
{
    public int id { get; set; }
    public int ability { get; set; }
    public int acceptNum { get; set; }
    public int finishAsMasterNum { get; set; }
    public string award { get; set; } = "";
    public int aprtcNumMax { get; set; }

    public int GetKey() => id;
}

/// <summary>The ranks of masters: what each demands and brings.</summary>
[Asset("TopMasterUnlock")]
public class TopMasterUnlockData : TemplateDict<int, TopMasterUnlock>;
