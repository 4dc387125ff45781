using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Quests.Links;

namespace Orrin.Client.Role;

/// <summary>Links that lead to a function of the game: where an item comes from, what makes the role stronger, what a task wants.</summary>
public partial class CRoleObject
{
    /// <summary>Leads the player to a function.</summary>
    /// <param name="linkObj">The line that was pressed; null for none.</param>
    /// <param name="funcPanel">What <see cref="FuncRecTpl.UIPanel"/> names: a window, or what a <see cref="LinkTarget"/> knows.</param>
    /// <param name="itemID">The item in question, or "".</param>
    public void GoToEvent(Node? linkObj, string funcPanel, string itemID, string param)
    {
        var link = new Link(itemID, param);
        var target = LinkTarget.Find(funcPanel);
        UIManager.HidePanel<ActivityPanel>();
        if (target?.WhyClosed(link) is { } reason)
        {
            SystemText.ShowNoneSystemText(reason, isSystem: true);
            return;
        }

        if (funcPanel is not ("LinkPanel" or "Empty"))
            HideTip(true);
        if (target != null)
            target.Lead(link);
        else if (FramePanel.Is(funcPanel))
            FramePanel.Open(funcPanel, link.Numbers);
        else
            UIManager.CreatePanel(funcPanel);
    }

    /// <summary>Leads the player where a row of the links says.</summary>
    public void GotoLinkTarget(string id)
    {
        if (TemplateManager.GetTemplateData<LinkData>()?.Find(id) is { } link
            && TemplateManager.GetTemplateData<FuncRecData>()?.Find(link.UIPanel) is { } door)
        {
            GoToEvent(null, door.UIPanel, "", link.Params);
            return;
        }

        LogSystem.LogWarning($"Nobody knows where the link {id} leads");
        UIManager.TellUnopened();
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
