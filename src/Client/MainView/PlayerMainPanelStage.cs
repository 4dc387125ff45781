using Orrin.Client.Resources;
using Orrin.Client.Role.Stages;
using Orrin.Engine.Drawing;

namespace Orrin.Client.MainView;

/// <summary>The main window of a role in the middle of its way, with all functions open.</summary>
public class PlayerMainPanelStage : PanelStage
{
    /// <summary>What the features of these blocks will say.</summary>
    private static readonly (string Name, string Text)[] s_texts =
    [
        ("roleName", "Wei Lan"), ("roleLevel", "46"), ("powerText", "128,460"), ("nationName", "Willow Ford"), ("coordinate", "124, 84"),
        ("MainTask/TypeText", "The ferryman's oath"), ("MainTask/MainText", "Ask Old Shen about the red lantern"),
        ("RewardTask/TypeText", "Bounty"), ("RewardTask/MainText", "Drive the wolves from the pass 3/8"),
    ];

    private static string[] Lines =>
    [
        LabelTool.YellowString("World") + " Sun Yue: Who joins us at the Jade Gate tonight?",
        LabelTool.GreenString("Guild") + " Mo Chen: The wine is warm, come to the hall.",
        "You have received 3 spirit herbs.",
    ];

    protected static PlayerMainPanel Panel => UIManager.GetPanelScript<PlayerMainPanel>()!;

    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<PlayerMainPanel>();
        Settle();
        Panel.OnRoleEnter();
        Panel.Reset();
        Panel.ShowDevice(true);
        Fill();
    }

    private static Node Get(string name) => Panel.Node.FindChild(name)!;

    private static T Get<T>(string name) where T : Component => Get(name).GetComponent<T>()!;

    private static void Fill()
    {
        List<OpacityGroup> veils = [];
        Panel.Node.GetComponentsBelow(veils);
        veils.ForEach(static veil => (veil.Opacity, veil.Touchable) = (1, true));
        foreach (var (name, text) in s_texts)
            Get<Text>(name).Content = text;
        Get("MainTask").Active = Get("RewardTask").Active = true;
        Get<UISprite>("hero01").spriteName = "head_slayer_woman";
        Get<Image>("HpSlider").FillAmount = 0.82f;
        Get<Image>("gainSlider").FillAmount = 0.4f;
        Get<Slider>("ExpSlider").Value = 0.63f;
        ResourceManagerEx.LoadRes(ResourceDefine.MapTexPath + "Regionmap/", "3011", static loaded =>
        {
            RawImage map = Get<RawImage>("testMap");
            (map.Material, map.Node.Active) = (loaded[0] as Material, true);
            map.Node.Area!.AnchoredPosition = new(-155, -105);
        }, LoadedWeight.Low, TYPERES.ETE_MAT);
        foreach (string line in Lines)
        {
            Node row = Get("ChatItem").Copy(Get("ChatItemParent"));
            row.Active = true;
            row.Find("textChat")!.GetComponent<TextPic>()!.Content = line;
        }
    }
}

/// <summary>The same with the drawer of all functions open.</summary>
public sealed class FunctionsStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        base.Open();
        Panel.SetFunctionState(true);
    }
}
