using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>The player's marks and their skins.</summary>
public sealed class Marks : RoleFeature
{
    public readonly MarkAppearanceRecordData markAppearanceRecordData = new();

    // By the values of AttrType, from 1.
    private static readonly string[] s_attributeTextKeys =
        ["HPAdd", "AttackAdd", "DefendAdd", "CritAdd", "AttackText", "HitAdd", "TougAdd", "MissAdd"];

    /// <summary>Raised with each answer of the server about marks.</summary>
    public Listeners<MessageValues> markConciseCallBack { get; } = new();

    /// <summary>The mark of the player's career, owned or not.</summary>
    public static Mark? OwnMark =>
        ObjectManager.mRole is { } role ? TemplateManager.GetTemplateData<MarkData>()?.GetTemplate(UtilTools.GetMarkIcon(role.job)) : null;

    public override void OnEnter()
    {
        Mirror(Instance.Get<MarkDataView>()!);
        Mirror(markAppearanceRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_MARKER, OnMsgMarkConcise);
    }

    public static List<Mark> GetMarkList() => [.. TemplateManager.GetTemplateData<MarkData>()?.GetAll() ?? []];

    /// <summary>Requests one refining of a mark.</summary>
    public static bool OnLogicMarkConcise(string markId) => Send(MsgMarker.MSG_MARKER_BAPTISE_REQ, markId, 1);

    /// <summary>Requests a mark's next star.</summary>
    public static bool OnLogicMarkBreak(string markId) => Send(MsgMarker.MSG_MARKER_LVUP_REQ, markId);

    public static bool UnlockSkin(TplMarkApperance skin) => Send(MsgMarker.MSG_MARKER_UNLOCK_SKIN, skin.MarkID, skin.SkinID);

    public static bool WearSkin(TplMarkApperance skin) => Send(MsgMarker.MSG_MARKER_CHANGE_SKIN, skin.MarkID, skin.SkinID);

    public bool Owns(string skin) => markAppearanceRecordData.GetValue(skin).skinID == skin;

    /// <summary>The attribute that a mark's star adds, or null.</summary>
    public static BasePackInfo? BonusOf(string markId, int star) =>
        TemplateManager.GetTemplateData<MarkLevelUpData>()?.GetMarkLevelUp(markId, star) is { } step
        && UtilsProp.GetPropPack(PropManager.GetMarkExtraPack(step.extraPackage)) is [var bonus, ..] ? bonus : null;

    /// <summary>The power of a mark: its attributes, and what its stars add.</summary>
    public static int CalcMarkPower(Mark mark)
    {
        float power = (TemplateManager.GetTemplateData<MarkPropGrowData>()?.GetMarkPropById(mark.id)?.attrDic.GetValueOrDefault(mark.level)
            ?? [])
            .Sum(attribute => UtilsProp.BaseCalcPower(attribute.propName, attribute.value + attribute.haveValue));
        for (int star = 1; star <= mark.level; star++)
        {
            if (BonusOf(mark.id, star) is { } bonus)
                power += UtilsProp.BaseCalcPower(bonus.ValueName, float.Parse(bonus.ValueNum, CultureInfo.InvariantCulture));
        }
        return (int)power;
    }

    public static string getAttrNameByType(int type) =>
        s_attributeTextKeys.ElementAtOrDefault(type - 1) is { } key ? TextManager.GetUIString(key) : "";

    /// <summary>The number in <see cref="AttrType"/> for an attribute's name; 0 for unknown names.</summary>
    public static int getAttType(string att) => (int)MarkPropGrowData.getAttType(att);

    private static bool Send(MsgMarker subMessage, params ReadOnlySpan<object> values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_MARKER, [subMessage, .. values]);

    private void OnMsgMarkConcise(MessageValues message) => markConciseCallBack.Raise(message);
}
