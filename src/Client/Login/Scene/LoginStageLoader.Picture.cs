using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Login;

/// <summary>
/// At the start of the game the login window doesn't wait for its scene: it opens in front of the launcher's picture, which then gives way.
/// </summary>
public sealed partial class LoginStageLoader
{
    private const double SecondsToFade = 0.8;

    private Node? _picture;
    private Action? _next;

    /// <summary>The launcher's picture stands, so that a window may open before the scene is there.</summary>
    public bool HasPicture => _picture != null || Launcher is not null;

    private static bool IsLoginOpen => UIManager.HasPanel<LoginPanel>();

    /// <summary>For the login window: from now on the launcher's picture is its background, and questions come in windows.</summary>
    public void TakePicture()
    {
        if (IsLoaded || Launcher is not { } launcher)
            return;
        _picture = launcher.LeavePicture();
        _bShowLoading = false;
    }

    /// <summary>For what leads on to the roles, who need the scene. A second call replaces the first.</summary>
    public void WhenLoaded(Action next)
    {
        _next = next;
        if (IsLoaded)
            GoOn();
        else
            UIManager.OpenUILoadingPanel(owner: this);
    }

    private void GoOn()
    {
        var next = _next;
        _next = null;
        if (next == null)
            return;
        UIManager.HideUILoadingPanel(owner: this);
        next();
    }

    private void FadePicture()
    {
        if (_picture == null)
            return;
        var leaving = _picture;
        leaving.GetOrAddComponent<OpacityGroup>().TweenOpacity(0, SecondsToFade).OnEnd(leaving.Destroy);
        // The picture still hides the world, whose camera sees nothing before the scene is there.
        CookShaders.Instance.OrNull()?.InitData();
    }
}
