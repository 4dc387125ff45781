namespace Orrin.Client.Login;

public enum EmVisualId
{
    EM_VISUAL_ID_LOGIN_BUTTON = 1,
}

public enum EmVisualBehavior
{
    EM_VISUAL_BEHAVIOR_STATE = 1,
}

[Flags]
public enum EmControllerFlag
{
    EM_UI_SHOW = 1,
    EM_UI_HIDE = 2,
    EM_UI_ENABLE = 4,
    EM_UI_DISABLE = 8,
}

public interface IGameBehaviorArgs;

/// <param name="Duration">Milliseconds after which the change is undone; 0 keeps it.</param>
/// <param name="ShowTime">Until then, shows the passed seconds in the element's text.</param>
public sealed record VisualBehaviorStateChange(EmControllerFlag Flag, int Duration, bool ShowTime) : IGameBehaviorArgs;

/// <summary>Changes the registered elements of windows, so that the login needn't know the windows.</summary>
public interface IGameVisualController
{
    /// <param name="nDuration">Milliseconds after which the change is undone; 0 keeps it.</param>
    /// <param name="bAppendText">Until then, shows the passed seconds in the element's text.</param>
    void OnSetUIState(EmVisualId nControlId, EmControllerFlag nFlag, int nDuration, bool bAppendText);

    /// <inheritdoc cref="OnSetUIState(EmVisualId, EmControllerFlag, int, bool)"/>
    void OnSetUIState(string strName, EmControllerFlag nFlag, int nDuration, bool bAppendText);

    void OnVisualObjectBehavior(EmVisualId nVisualId, EmVisualBehavior nBehaviorId, IGameBehaviorArgs args);

    void OnVisualObjectBehavior(string strName, EmVisualBehavior nBehaviorId, IGameBehaviorArgs args);
}
