/*
 * Lists the kinds of upgrade found in powerTipDic, with a line for each one that has a template.
 * OnOpen rebuilds the lines from copies of BaseItem, or hides the panel if there are no kinds. A
 * click on a line hides the panel and follows the link from the template.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Partners;
using Orrin.Client.MainView;
using Orrin.Client.Reddot;

namespace Orrin.Client.Features.Character;

/// <summary>Lists available ways to make the role stronger, with links to them.</summary>
public sealed class PowerTipPanel : PanelLogic
{
    /// <summary>
    /// The copies on show, kept so that the next rebuild can destroy them; otherwise lines would
    /// pile up with each opening.
    /// </summary>
    private readonly List<Node> _lines = [];

    protected override void OnInit()
    {
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindToggle(Need<Toggle>("TweenRoot/NeverNotify"), static isOn =>
        {
            Config.SetPowerNoticeState(ObjectManager.mRole?.RoleName ?? "", isOn);
            PlayerMainPanel.Get<PartnerBlock>()?.OpenPowerTip();
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        if (RedPointTiperManager.powerTipDic.Count == 0)
            HideSelf();
        else
            ShowAllInfo();
    }

    private void ShowAllInfo()
    {
        _lines.ForEach(static line => line.Destroy());
        _lines.Clear();
        foreach (var kind in RedPointTiperManager.powerTipDic.Keys)
        {
            if (TemplateManager.GetTemplateData<PowerTipData>()?.Find((int)kind) is { } tip)
                AddLine(tip);
        }
    }

    private void AddLine(PowerTipTpl tip)
    {
        Node line = Need("TweenRoot/BaseItem").Copy(Need("TweenRoot/Scroll View/Content"));
        BindText(line.FindChild("Text")!.GetComponent<Text>(), tip.Desc);
        BindButton(line.GetComponent<Button>(), () =>
        {
            HideSelf();
            ObjectManager.mRole?.GotoLinkTarget(tip.LinkID);
        });
        // The copy is switched on only when its text and button are ready.
        line.Active = true;
        _lines.Add(line);
    }
}
