namespace Orrin.Client.Login;

/// <summary>Keeps the elements of windows that the login may change.</summary>
public sealed class GameVisualObjectController : IGameVisualController
{
    /// <param name="nTick">Milliseconds since the last frame.</param>
    public void Step(int nTick) => Unbuilt.Here();

    public void OnSetUIState(EmVisualId nControlId, EmControllerFlag nFlag, int nDuration, bool bAppendText) => Unbuilt.Here();

    public void OnSetUIState(string strName, EmControllerFlag nFlag, int nDuration, bool bAppendText) => Unbuilt.Here();

    public void OnVisualObjectBehavior(EmVisualId nVisualId, EmVisualBehavior nBehaviorId, IGameBehaviorArgs args) => Unbuilt.Here();

    public void OnVisualObjectBehavior(string strName, EmVisualBehavior nBehaviorId, IGameBehaviorArgs args) => Unbuilt.Here();
}
