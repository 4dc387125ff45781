using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Platform;

namespace Orrin.Client.MainView.Photos;

/// <summary>Opens and ends the taking of pictures, for which the main window steps aside.</summary>
public sealed class PhotoMode : MainBlock
{
    private static readonly GameKey s_photo = new("Photo", "takes a picture of the world", Key.P);

    /// <summary>What stands in the world's way, and comes back afterwards.</summary>
    private readonly List<PanelLogic> _aside = [];

    private bool _isComing;

    /// <summary>The player takes pictures or looks at his clothes: nothing else may get into them.</summary>
    public static bool bStartPhotoing
    {
        get;
        set
        {
            field = value;
            Instance.Get<FirstPersonCameraControl>().OrNull()?.Lens.SetCloseUp(typeof(PhotoMode), value);
        }
    }

    /// <summary>Takes pictures, once it was opened.</summary>
    public TakePhotoPanel? takePhotoPanel { get; private set; }

    internal bool IsOn => takePhotoPanel.OrNull()?.IsOpened == true;

    protected internal override void OnInit() => BindButton(Need<Button>("BtnVoiceSwitch"), StartTakePhotoMode);

    protected internal override void OnLeave() => CloseTakePhotoPanel();

    protected override void OnFrame()
    {
        if (!s_photo.WasPressed || _isComing)
            return;
        if (IsOn)
            takePhotoPanel!.Press();
        else
            Node.GetComponent<PlayerMainPanel>()!.TryClick(Need<Button>("BtnVoiceSwitch"));
    }

    protected override void OnDestroyed() => bStartPhotoing = false;

    public void StartTakePhotoMode()
    {
        if (_isComing || IsOn || Role is null or { Dead: true })
            return;
        bStartPhotoing = true;
        if (takePhotoPanel != null)
        {
            Open();
            return;
        }

        _isComing = true;
        ResourceManagerEx.LoadRes(ResourceDefine.UIPath, nameof(TakePhotoPanel), loaded =>
        {
            _isComing = false;
            if (Node == null || !bStartPhotoing)
                return;
            if (CacheObjects.Instantiate(loaded[0]) is not { } node)
            {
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

    /// <summary>Ends it, as before a cutscene or a talk; also one that is still on its way.</summary>
    public void CloseTakePhotoPanel()
    {
        if (IsOn)
            takePhotoPanel!.Close();
        else if (_isComing)
            EndTakePhotoMode();
    }

    /// <summary>The main window comes back.</summary>
    internal void EndTakePhotoMode()
    {
        if (!bStartPhotoing)
            return;
        bStartPhotoing = false;
        Need("RootNode").Active = true;
        foreach (var window in _aside)
            if (window != null && window.IsShow())
                window.Node.Active = true;
        _aside.Clear();
    }

    private void Open()
    {
        Need("RootNode").Active = false;
        foreach (var window in UIManager.panelMap.Values)
            if (window != null && window.Node != Node && window.Node.Active
                && window.panelName is not (nameof(PlayerHeadPanel) or nameof(SystemText)))
                _aside.Add(window);
        _aside.ForEach(static window => window.Node.Active = false);
        takePhotoPanel!.Open();
    }
}
