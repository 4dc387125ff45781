using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Partners;

/// <summary>
/// A page of the partner window. It shows the chosen partner as he is, and looks again when something about him has changed: once in a
/// frame, since the server says several things at once.
/// </summary>
public abstract class PartnerPanelLogic : SubPanelLogic
{
    private bool _isBound;

    protected PartnerPublicData Shared { get; private set; } = null!;

    protected PartnerPanel Window => Shared.PartnerPanel;

    protected PartnerRecordItem Chosen => Shared.CurSelectPartnerData!;

    protected PartnerMainTpl Row => Chosen.GetTpl()!;

    /// <summary>The partner himself; null while the player hasn't won him.</summary>
    protected PartnerDataViewObjectItem? Own => Chosen.GetPartnerVo();

    protected override bool CanPaint => base.CanPaint && !Shared.HasEnded && Chosen.GetTpl() is not null;

    protected static PartnerSkillDataView SkillsOfPartners => Instance.Get<PartnerSkillDataView>()!;

    /// <summary>For each opening of the window.</summary>
    public void Init(PartnerPublicData hub)
    {
        Shared = hub;
        if (!_isBound)
            Init();
        _isBound = true;
        hub.OnChoosePartner.Add(this, _ => OnChoose());
        hub.Changed.Add(this, Repaint);
    }

    protected override void OnOpen(params object?[] args) => Paint();

    /// <summary>Another partner was chosen. <see cref="UIBase.Paint"/> follows.</summary>
    protected virtual void OnChoose() { }

    protected static int CountOf(string item) => Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(item);

    /// <summary>Lights as many stars of a row as the partner has.</summary>
    internal static void ShowStars(Node row, int count)
    {
        for (int i = 0; i < row.ChildCount; i++)
            row.GetChild(i).GetComponent<UISprite>()!.spriteName = i < count ? "star" : "star-empty";
    }

    /// <summary>Shows the first attributes of a pack. Two stand below each other, more side by side.</summary>
    internal static string AttributesOf(PropPackNew? pack, int most = 4, string? between = null)
    {
        string[] attributes =
        [
            .. (pack?.GetPropsList() ?? []).Take(most)
                .Select(static attribute => UtilTools.FormatWith(TextManager.GetUIString("RolePanel_BondFormat2_1"),
                    TextManager.GetUIString(attribute.Key), attribute.Value)),
        ];
        return string.Join(between ?? (attributes.Length > 2 ? "   " : "\n"), attributes);
    }
}
