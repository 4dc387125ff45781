using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Partners;

/// <summary>A page of the partner window about the chosen partner.</summary>
public abstract class PartnerPanelLogic : SubPanelLogic
{
    private bool _isBound;

    protected PartnerPublicData Shared { get; private set; } = null!;

    protected PartnerPanel Window => Shared.PartnerPanel;

    protected PartnerRecordItem Chosen => Shared.CurSelectPartnerData!;

    protected PartnerMainTpl Row => Chosen.GetTpl()!;

    /// <summary>Null before the chosen partner has joined the player.</summary>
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

    /// <summary>Called when a partner is chosen, also while the page is closed.</summary>
    protected virtual void OnChoose() { }

    protected static int CountOf(string item) => Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(item);

    internal static void ShowStars(Node row, int count)
    {
        for (int i = 0; i < row.ChildCount; i++)
            row.GetChild(i).GetComponent<UISprite>()!.spriteName = i < count ? "star" : "star-empty";
    }

    /// <summary>The first attributes of a pack as text.</summary>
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
