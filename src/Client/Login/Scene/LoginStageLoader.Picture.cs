using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Login;

// At the start of the game the login window doesn't wait for its scene. It opens in front of the launcher's picture, which fades when the
// scene is loaded.
public sealed partial class LoginStageLoader
{
    private const double FadeSeconds = 0.8;

    private Node? _picture;
    private Action? _next;

    /// <summary>The launcher's picture is visible, so a window may open before the scene is loaded.</summary>
    public bool HasPicture => _picture != null || Launcher is not null;

    private static bool IsLoginOpen => UIManager.HasPanel<LoginPanel>();

    /// <summary>Makes the launcher's picture the background of the login window, and closes the launcher.</summary>
    public void TakePicture()
    {
        if (IsLoaded || Launcher is not { } launcher)
            return;
        _picture = launcher.DetachPicture();
        _bShowLoading = false;
    }

    /// <summary>
    /// Runs an action as soon as the scene is loaded, for steps that lead to the roles. A second call replaces the first.
    /// </summary>
    public void WhenLoaded(Action next)
    {
        _next = next;
        if (IsLoaded)
            RunNext();
        else
            UIManager.OpenUILoadingPanel(owner: this);
    }

    private void RunNext()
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
        var picture = _picture;
        picture.GetOrAddComponent<OpacityGroup>().TweenOpacity(0, FadeSeconds).OnEnd(picture.Destroy);
        // Starts to compile the shaders while the picture still hides the world.
        CookShaders.Instance.OrNull()?.InitData();
    }
}
