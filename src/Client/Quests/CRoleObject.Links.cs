using Orrin.Client.Combat;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;

namespace Orrin.Client.Role;

/// <summary>Links that lead to a function of the game: where an item comes from, what makes the role stronger, what a task wants.</summary>
public partial class CRoleObject
{
    private const string Sources = "LinkPanel";

    /// <summary>Windows that a link opens in its own way. Each feature has its line here; all others just open.</summary>
    private static readonly Dictionary<string, Action<Link>> s_links = new()
    {
        [Sources] = static link => UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo(link.ItemId, 0)!, withTip: false)),
        ["CharacterPanel"] = static link => UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab((CharacterTab)link.Number)),
        ["SkillPanel"] = static link => UIManager.CreatePanel<SkillPanel>(window => window.ShowLink(link.Params)),
        ["EquipPanel"] = static link => UIManager.CreatePanel<CharacterMainPanel>(window => window.OnClickEquip(
            TemplateManager.GetTemplateData<EquipForgingData>()?.Find(link.ItemId)?.PosLimit ?? 1, link.Params.Length == 0 ? -1 : link.Number)),
    };

    private sealed record Link(string ItemId, string Params)
    {
        public int Number => TemplateUtilTools.IntParse(Params);
    }

    /// <summary>Leads the player to a function.</summary>
    /// <param name="linkObj">The line that was pressed, which may have to tell that the way is closed.</param>
    /// <param name="funcPanel">What <see cref="FuncRecTpl.UIPanel"/> names: mostly a window.</param>
    /// <param name="itemID">The item in question, or "".</param>
    public void GoToEvent(Node? linkObj, string funcPanel, string itemID, string param)
    {
        UIManager.HidePanel("ActivityPanel");
        if (funcPanel is not (Sources or "Empty"))
            HideTip(true);
        if (s_links.TryGetValue(funcPanel, out Action<Link>? lead))
            lead(new(itemID, param));
        else
            UIManager.CreatePanel(funcPanel);
    }

    /// <summary>Leads the player where a row of the links says.</summary>
    public void GotoLinkTarget(string id)
    {
        if (TemplateManager.GetTemplateData<LinkData>()?.Find(id) is { } link && TemplateManager.GetTemplateData<FuncRecData>()?.Find(link.UIPanel) is { } door)
            GoToEvent(null, door.UIPanel, "", link.Params);
    }

    /// <summary>Closes the tips of items.</summary>
    /// <param name="bHideItemTip">Also that of plain items.</param>
    public void HideTip(bool bHideItemTip)
    {
        UIManager.HidePanel<EquipTipPanel>();
        if (bHideItemTip)
            UIManager.HidePanel<ItemTipPanel>();
        UIManager.HidePanel<BianstoneTipPanel>();
    }
}
