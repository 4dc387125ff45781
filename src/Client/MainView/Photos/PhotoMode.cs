/*
 * Hides the main window and the other open windows while the player takes pictures, and brings
 * them back afterwards. The button or the photo key leads to StartTakePhotoMode, which sets
 * bStartPhotoing, loads TakePhotoPanel before its first use and calls Open to hide the windows.
 * The way back goes through the panel, whose OnClose calls EndTakePhotoMode. A start that is still
 * loading has no open panel to close, so it is ended by clearing bStartPhotoing, which the load
 * callback checks.
 */
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Platform;

namespace Orrin.Client.MainView.Photos;

/// <summary>Starts and ends photo mode, which hides the main window.</summary>
public sealed class PhotoMode : MainBlock
{
    private static readonly GameKey s_photo = new("Photo", "takes a picture of the world", Key.P);

    private readonly List<PanelLogic> _hiddenWindows = [];

    private bool _isLoading;

    /// <summary>Whether photo mode or the fitting room is on.</summary>
    public static bool bStartPhotoing
    {
        get;
        set
        {
            field = value;
            Instance.Get<FirstPersonCameraControl>().OrNull()?.Lens.SetCloseUp(typeof(PhotoMode), value);
        }
    }

    /// <summary>The window of photo mode; null before its first use.</summary>
    public TakePhotoPanel? takePhotoPanel { get; private set; }

    internal bool IsOn => takePhotoPanel.OrNull()?.IsOpened == true;

    protected internal override void OnInit() => BindButton(Need<Button>("BtnVoiceSwitch"), StartTakePhotoMode);

    protected internal override void OnLeave() => CloseTakePhotoPanel();

    protected override void OnFrame()
    {
        if (!s_photo.WasPressed || _isLoading)
            return;
        // In photo mode the key is the shutter; otherwise it stands for a click on the button that
        // starts the mode.
        if (IsOn)
            takePhotoPanel!.PressShutter();
        else
            Node.GetComponent<PlayerMainPanel>()!.TryClick(Need<Button>("BtnVoiceSwitch"));
    }

    protected override void OnDestroyed() => bStartPhotoing = false;

    public void StartTakePhotoMode()
    {
        if (_isLoading || IsOn || Role is null or { Dead: true })
            return;
        bStartPhotoing = true;
        if (takePhotoPanel != null)
        {
            Open();
            return;
        }

        _isLoading = true;
        ResourceManagerEx.LoadRes(ResourceDefine.UIPath, nameof(TakePhotoPanel), loaded =>
        {
            _isLoading = false;
            // Photo mode was ended during loading, or the window is gone. No panel is created
            // then, so the next start loads again.
            if (Node == null || !bStartPhotoing)
                return;
            if (CacheObjects.Instantiate(loaded[0]) is not { } node)
            {
                // Nothing has been hidden yet, so clearing the flag is enough to undo the start.
                bStartPhotoing = false;
                UIManager.ShowUnopenedTip();
                return;
            }

            node.AttachTo(Node);
            node.Area!.Stretch();
            takePhotoPanel = node.AddComponent<TakePhotoPanel>();
            takePhotoPanel.Init();
            Open();
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    /// <summary>Ends photo mode, also if it is still loading.</summary>
    public void CloseTakePhotoPanel()
    {
        if (IsOn)
            takePhotoPanel!.Close();
        else if (_isLoading)
            EndTakePhotoMode();
    }

    /// <summary>Shows the main window and the other windows again.</summary>
    internal void EndTakePhotoMode()
    {
        if (!bStartPhotoing)
            return;
        bStartPhotoing = false;
        Need("RootNode").Active = true;
        // A window that was destroyed or closed in the meantime must not be shown again.
        foreach (var window in _hiddenWindows)
            if (window != null && window.IsShow())
                window.Node.Active = true;
        _hiddenWindows.Clear();
    }

    private void Open()
    {
        Need("RootNode").Active = false;
        // Records only windows that are active now, so those that were already hidden stay hidden
        // when photo mode ends.
        foreach (var window in UIManager.panelMap.Values)
            if (window != null && window.Node != Node && window.Node.Active
                && window.panelName is not (nameof(PlayerHeadPanel) or nameof(SystemText)))
                _hiddenWindows.Add(window);
        _hiddenWindows.ForEach(static window => window.Node.Active = false);
        takePhotoPanel!.Open();
    }
}
