using Orrin.Client.Resources;

namespace Orrin.Client.Login;

public sealed partial class LoginStageLoader
{
    /// <summary>Where effects belong, on both sides of the roles.</summary>
    private static readonly string[] s_effectPlaces = ["EScene_01", "EScene_02"];

    private readonly List<Node> _effects = [];

    /// <summary>The one that was asked for last.</summary>
    private string _effect = "";

    /// <summary>Lets snow fly around the roles, or green leaves.</summary>
    public void LoadSceneEffects(bool snow)
    {
        string wanted = "Prefabs/Effect/Scene/" + (snow ? "EScene_Ice" : "EScene_green");
        if (_effect == wanted)
            return;
        EndSceneEffects();
        _effect = wanted;
        foreach (string place in s_effectPlaces)
            ResourceManagerEx.LoadRes(wanted, loaded =>
            {
                if (CacheObjects.Instantiate(loaded[0]) is not { } effect)
                    return;
                // Whoever changes his mind quickly asks for the same again before the first answer.
                if (this == null || _effect != wanted || _effects.Count == s_effectPlaces.Length)
                {
                    CacheObjects.DestoryObject(effect);
                    return;
                }

                effect.AttachTo(_uiModel!.oRoot.OrNull()?.FindChild(place));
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
