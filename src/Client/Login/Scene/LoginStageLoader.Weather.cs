using Orrin.Client.Resources;

namespace Orrin.Client.Login;

public sealed partial class LoginStageLoader
{
    /// <summary>The names of the nodes for effects, on both sides of the roles.</summary>
    private static readonly string[] s_effectNodes = ["EScene_01", "EScene_02"];

    private readonly List<Node> _effects = [];

    /// <summary>The path of the effect that is shown or loading; empty for none.</summary>
    private string _effect = "";

    /// <summary>Shows snow around the roles, or flying green leaves.</summary>
    public void LoadSceneEffects(bool snow)
    {
        string path = "Prefabs/Effect/Scene/" + (snow ? "EScene_Ice" : "EScene_green");
        if (_effect == path)
            return;
        EndSceneEffects();
        _effect = path;
        foreach (string nodeName in s_effectNodes)
            ResourceManagerEx.LoadRes(path, loaded =>
            {
                if (CacheObjects.Instantiate(loaded[0]) is not { } effect)
                    return;
                // After quick changes the same effect may have been requested twice.
                if (this == null || _effect != path || _effects.Count == s_effectNodes.Length)
                {
                    CacheObjects.DestoryObject(effect);
                    return;
                }

                effect.AttachTo(_uiModel!.oRoot.OrNull()?.FindChild(nodeName));
                _effects.Add(effect);
            }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    private void EndSceneEffects()
    {
        _effect = "";
        _effects.ForEach(CacheObjects.DestoryObject);
        _effects.Clear();
    }
}
