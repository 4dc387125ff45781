using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Quests.Links;

namespace Orrin.Client.Role;

/// <summary>Follows links to functions of the game.</summary>
public partial class CRoleObject
{
    /// <summary>Follows a link, unless its target is locked.</summary>
    /// <param name="linkObj">Not used.</param>
    /// <param name="funcPanel">The name of a window, or the key of a <see cref="LinkTarget"/>.</param>
    /// <param name="itemID">The item in question, or "".</param>
    public void GoToEvent(Node? linkObj, string funcPanel, string itemID, string param)
    {
        var link = new Link(itemID, param);
        var target = LinkTarget.Find(funcPanel);
        UIManager.HidePanel<ActivityPanel>();
        if (target?.LockReasonOf(link) is { } reason)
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

    /// <summary>Follows a row of the table of links.</summary>
    public void GotoLinkTarget(string id)
    {
        if (TemplateManager.GetTemplateData<LinkData>()?.Find(id) is { } link
            && TemplateManager.GetTemplateData<FuncRecData>()?.Find(link.UIPanel) is { } entry)
        {
            GoToEvent(null, entry.UIPanel, "", link.Params);
            return;
        }

        LogSystem.LogWarning($"The link {id} is unknown");
        UIManager.ShowUnopenedTip();
    }

    /// <summary>Closes the tips of items.</summary>
    /// <param name="bHideItemTip">Whether to close the tips of plain items, too.</param>
    public void HideTip(bool bHideItemTip)
    {
        UIManager.HidePanel<EquipTipPanel>();
        if (bHideItemTip)
            UIManager.HidePanel<ItemTipPanel>();
        UIManager.HidePanel<BianstoneTipPanel>();
    }
}
