using Orrin.Client.Features.Partners;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

// The drawer with the buttons of all functions, and which of them the player sees.
public partial class PlayerMainPanel
{
    /// <summary>A press below closes the drawer; counted from the middle of the screen.</summary>
    private const int DrawerEnd = 170;
    private const double SlideSeconds = 0.5;
    private const string GuideWindow = "GuidePanel";

    /// <summary>What makes room for the drawer.</summary>
    [NodeName]
    private static readonly string[] s_belowDrawer = ["HideRightTop", "Imagebg", "LeftTopPanel/Top"];

    /// <summary>Told when the drawer begins to close.</summary>
    public readonly Listeners<PlayerMainPanel> onHideFucPanel = new();

    /// <summary>The buttons of the functions by their paths in the window.</summary>
    private readonly Dictionary<string, Node> funcObjects = [];

    private bool showingFunction;
    private bool animationEnd = true;

    private static bool HasPartner => Instance.Get<PartnerDataView>()!.dicPartnerDataViewObject.Count > 0;

    /// <summary>Opens or closes the drawer. While it moves, nothing happens.</summary>
    public void SetFunctionState(bool flag)
    {
        if (!animationEnd)
            return;
        bool slides = flag != showingFunction;
        (animationEnd, showingFunction) = (!slides, flag);
        if (GameSceneManager.IsSecretScene())
            SetSecretTimePartActive(!flag);
        if (!flag)
            onHideFucPanel.Raise(this);
        if (flag || !slides)
            MakeRoom(flag);
        if (!slides)
            return;

        var drawer = Need("FunctionPanel/Mid");
        drawer.Active = true;
        float height = drawer.Area!.Height;
        drawer.Area.TweenAnchoredY(flag ? -height : height, SlideSeconds).WithEase(Ease.CubicOut).InRealTime().OnEnd(() =>
        {
            animationEnd = true;
            drawer.Active = flag;
            if (!flag)
                MakeRoom(false);
        });
    }

    /// <summary>Shows the buttons of the functions that are open, but for those that the scene has no use for.</summary>
    public void UpdateFunctionPanel()
    {
        foreach (var (type, function) in Role?.Get<Functions>().allFuncActivityMap ?? [])
            if (function.bUnlock)
                SetFuncBtnState(type, function, IsUsedHere(type));
    }

    public void SetFuncBtnState(FuncType key, FuncActivityTpl tpl, bool b)
    {
        if (!funcObjects.TryGetValue(ButtonPath(tpl), out var button))
            return;
        if (key == FuncType.ActivitySet)
            Need("zhouhuodongBtn").Active = true;
        if (key == FuncType.Team)
            Need("GroupTab").Active = true;
        button.Active = b && Functions.HasWindow(tpl);
    }

    /// <summary>Escape ends photo mode, or closes the drawer. With nothing left to close, it opens the settings.</summary>
    internal override bool TryClickClose()
    {
        if (Get<PhotoMode>() is { IsOn: true } photos)
            photos.CloseTakePhotoPanel();
        else if (showingFunction)
            CloseDrawer();
        else if (IsInReach(Need<Button>("headbg")))
            UIManager.CreatePanel<PlayerSettingPanel>();
        else
            return false;
        return true;
    }

    private static bool IsUsedHere(FuncType type)
    {
        string? kept = GameSceneManager.IsSecretScene() ? "SecretOpenFuncBtns"
            : GameSceneManager.IsBattleScene() || GameSceneManager.IsArenaScene() || GameSceneManager.IsEnemyChallengeScene() ? "DefaultOpenFuncBtns"
            : null;
        return kept == null || GameConfigManager.GetStrVal(kept).Split(',').Contains($"{(int)type}");
    }

    private void MakeRoom(bool isOpen)
    {
        foreach (string name in s_belowDrawer)
            Need(name).Active = !isOpen;
        Need("Role").Active = !isOpen && HasPartner;
    }

    private void FoldFunctions()
    {
        if (showingFunction && World.Input.PointerPressed && Node.Area!.ToLocal(World.Input.PointerPosition).Y < DrawerEnd)
            CloseDrawer();
    }

    /// <summary>A guide that the player must follow may need the drawer.</summary>
    private void CloseDrawer()
    {
        if (!UIManager.HasPanel(GuideWindow) || !GuidePanel.isInForceGuide)
            SetFunctionState(false);
    }
}
