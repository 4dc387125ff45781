using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Util;

/// <summary>Random positions, changes to trees of nodes, and effects in windows.</summary>
public static partial class UtilTools
{
    private const int PositionAttempts = 10;

    /// <summary>A screen below this aspect ratio counts as narrow.</summary>
    private const float FullScaleAspect = 1.775f;

    /// <summary>A random position around another one, and slightly above it.</summary>
    public static Vector3 GetRandomPos(Vector3 pos, float minDis, float maxDis)
    {
        float distance = RandomBetween(minDis, maxDis);
        var (x, z) = MathF.SinCos(float.DegreesToRadians(Random.Shared.Next(359)));
        return pos + new Vector3(distance * x, 0.1f, distance * z);
    }

    /// <summary>
    /// A random position around another one where a role can stand, or right above the given one if none is found. Where there is little
    /// room, it may be nearer than the minimum distance.
    /// </summary>
    public static Vector3 GetRandomPosAndCanStand(Vector3 pos, float minDis, float maxDis)
    {
        for (int i = 0; i < PositionAttempts; i++)
        {
            Vector3 position = GetRandomPos(pos, minDis, maxDis);
            if (GameScene.mainScene?.IsValidForWalk(position, collisionSize: 1, canMoveHeight: 1, modelHeight: 1.8f) == true)
                return position;
            if (minDis > 0)
                minDis--;
        }
        return pos + new Vector3(0, 0.15f, 0);
    }

    /// <summary>A position in a rotated grid, slightly raised.</summary>
    public static Vector3 GetBoxObjectPos(Vector3 pos, Quaternion qua, int z, int x) => InBox(pos, qua, x, z);

    /// <summary>A random position in a rotated rectangle, slightly raised.</summary>
    public static Vector3 GetBoxObjectRandomPos(Vector3 pos, Quaternion qua, float fminz, float fmaxz, float fminx, float fmaxx) =>
        InBox(pos, qua, RandomBetween(fminx, fmaxx), RandomBetween(fminz, fmaxz));

    /// <summary>Sets the layer of a node and everything below it.</summary>
    public static void SetLayer(Node? node, int layer)
    {
        if (node == null)
            return;
        node.Layer = layer;
        foreach (Node child in node.Children)
            SetLayer(child, layer);
    }

    /// <summary>Ends effects on a layer below a node. Nothing is searched below a node that is on the layer.</summary>
    public static void DestroyEffect(Node? node, int layer)
    {
        if (node == null)
            return;
        for (int i = node.ChildCount - 1; i >= 0; i--)
        {
            Node child = node.GetChild(i);
            if (child.Layer == layer)
                EffectControl.DestroyEffect(child);
            else
                DestroyEffect(child, layer);
        }
    }

    /// <summary>Gives a model replacement shaders. Each is named like the one it replaces, with one more character.</summary>
    public static void ChangeShader(Node model, string[]? names)
    {
        foreach (string name in names ?? [])
        {
            Shader? shader = CookShaders.Find(name);
            if (shader == null)
                LogSystem.LogWarning("shader not found");
            else
                ChangeShader(model, shader, name[..^1], name[..^1]);
        }
    }

    /// <summary>Gives the first material of each part of a model a new shader, if it has one of the two named shaders.</summary>
    public static void ChangeShader(Node model, Shader? shader, string strPrefix, string strPrefix2)
    {
        if (shader == null)
        {
            LogSystem.LogWarning("ChangeShader::LoadError");
            return;
        }

        var renderers = new List<Renderer>();
        model.GetComponentsBelow(renderers, includeInactive: true);
        foreach (Renderer renderer in renderers)
        {
            // Others may show the same material, so this model gets its own.
            if (renderer.Material.OrNull() is { } material && (material.Shader.Name == strPrefix || material.Shader.Name == strPrefix2))
                renderer.Materials = [new Material(material) { Shader = shader }, .. renderer.Materials[1..]];
        }
    }

    /// <summary>Loads a picture as the texture "Sprite Texture" of an image's own material, if it has one.</summary>
    public static void BindMaskIcon(Image image, string path)
    {
        if (image.HasDefaultMaterial)
            return;
        ResourceManagerEx.LoadRes(path, ShowIcon, LoadedWeight.Low, TYPERES.ETE_MAT);

        void ShowIcon(object?[] args)
        {
            if (image != null && (args[0] as Material).OrNull() is { } icon)
                image.Material.OrNull()?.Set("Sprite Texture", icon.MainTexture);
        }
    }

    public static Vector3 GetScaleByParent(Node? node) => node.OrNull()?.WorldScale ?? Vector3.One;

    /// <summary>
    /// Loads an effect for windows and shows it below a node, at a position in the drawing order. Returns false without a node or a name.
    /// If the node is destroyed while the effect is loading, nothing is shown.
    /// </summary>
    public static bool InstantiateUIEffect(
        Node? parent, string? name, Vector3 scale, Vector3 center, int layer, Action<Node?>? callback = null)
    {
        if (parent == null || string.IsNullOrEmpty(name))
            return false;
        ResourceManagerEx.LoadRes(ResourceDefine.UIEffectPath, name, Show, LoadedWeight.Low, TYPERES.ETE_PREFAB);
        return true;

        void Show(object?[] args)
        {
            if (parent == null || (args[0] as EngineObject).OrNull() is not { } template)
                return;

            Node? effect = CacheObjects.Instantiate(template, Vector3.Zero, Quaternion.Identity);
            if (effect != null)
            {
                effect.AttachTo(parent);
                effect.LocalPosition = center;
                effect.LocalScale = scale;
                effect.SetLayerRecursively(GameLayer.Layer_UIEffect);
                UIDepth depth = effect.GetComponentBelow<UIDepth>(includeInactive: true).OrNull() ?? effect.AddComponent<UIDepth>();
                depth.order = layer;
                depth.Reset();
            }
            callback?.Invoke(effect);
        }
    }

    /// <summary>A scale for windows on a narrow screen; 1 on others.</summary>
    public static float GetModiUIScale()
    {
        float aspect = (float)Screen.Width / Screen.Height;
        return aspect < FullScaleAspect ? aspect * Canvas.ReferenceSize.Y / Canvas.ReferenceSize.X : 1;
    }

    private static Vector3 InBox(Vector3 pos, Quaternion rotation, float x, float z) =>
        pos + Vector3.Transform(new Vector3(x, 0, z), rotation) + new Vector3(0, 0.3f, 0);

    private static float RandomBetween(float from, float to) => from + (Random.Shared.NextSingle() * (to - from));
}
