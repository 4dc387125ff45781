using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Growth;

/// <summary>The player's marks and their skins.</summary>
public sealed class Marks : RoleFeature
{
    public readonly MarkAppearanceRecordData markAppearanceRecordData = new();

    // The texts of the attributes that marks raise, by their numbers from 1.
    private static readonly string[] AttributeTexts =
        ["HPAdd", "AttackAdd", "DefendAdd", "CritAdd", "AttackText", "HitAdd", "TougAdd", "MissAdd"];

    /// <summary>Tells the server's answers about marks.</summary>
    public Listeners<MessageValues> markConciseCallBack { get; } = new();

    public override void OnEnter()
    {
        Mirror(Instance.Get<MarkDataView>()!);
        Mirror(markAppearanceRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_MARKER, OnMsgMarkConcise);
    }

    public static List<Mark> GetMarkList() => [.. TemplateManager.GetTemplateData<MarkData>()?.GetAll() ?? []];

    public static string getAttrNameByType(int type) => AttributeTexts.ElementAtOrDefault(type - 1) is { } key ? TextManager.GetUIString(key) : "";

    /// <summary>The number of an attribute that marks raise; 0 for others.</summary>
    public static int getAttType(string att) => (int)MarkPropGrowData.getAttType(att);

    private void OnMsgMarkConcise(MessageValues read) => markConciseCallBack.Raise(read);
}
