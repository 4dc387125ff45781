using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Partners;

/// <summary>
/// A page of the partner window about the chosen partner. Changes repaint it once per frame, since the server sends several together.
/// </summary>
public abstract class PartnerPanelLogic : SubPanelLogic
{
    private bool _isBound;

    protected PartnerPublicData Shared { get; private set; } = null!;

    protected PartnerPanel Window => Shared.PartnerPanel;

    protected PartnerRecordItem Chosen => Shared.CurSelectPartnerData!;

    protected PartnerMainTpl Row => Chosen.GetTpl()!;

    /// <summary>The player's own partner; null before it has joined.</summary>
    protected PartnerDataViewObjectItem? Own => Chosen.GetPartnerVo();

    protected override bool CanPaint => base.CanPaint && !Shared.HasEnded && Chosen.GetTpl() is not null;

    protected static PartnerSkillDataView SkillsOfPartners => Instance.Get<PartnerSkillDataView>()!;

    /// <summary>Called each time that the window opens, and for each new role.</summary>
    public void Init(PartnerPublicData shared)
    {
        Shared = shared;
        if (!_isBound)
            Init();
        _isBound = true;
        shared.OnChoosePartner.Add(this, _ => OnChoose());
        shared.Changed.Add(this, Repaint);
    }

    protected override void OnOpen(params object?[] args) => Paint();

    /// <summary>Called when a partner is chosen. <see cref="UIBase.Paint"/> follows.</summary>
    protected virtual void OnChoose() { }

    protected static int CountOf(string item) => Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(item);

    /// <summary>Shows the partner's stars in a row.</summary>
    internal static void ShowStars(Node row, int count)
    {
        for (int i = 0; i < row.ChildCount; i++)
            row.GetChild(i).GetComponent<UISprite>()!.spriteName = i < count ? "star" : "star-empty";
    }

    /// <summary>The first attributes of a pack as text. By default, up to two are on lines of their own, and more share a line.</summary>
    internal static string AttributesOf(PropPackNew? pack, int max = 4, string? separator = null)
    {
        string[] attributes =
        [
            .. (pack?.GetPropsList() ?? []).Take(max)
                .Select(static attribute => UtilTools.FormatWith(TextManager.GetUIString("RolePanel_BondFormat2_1"),
                    TextManager.GetUIString(attribute.Key), attribute.Value)),
        ];
        return string.Join(separator ?? (attributes.Length > 2 ? "   " : "\n"), attributes);
    }
}
