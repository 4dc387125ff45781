using Orrin.Client.Resources;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Activities;

/// <summary>Shows the model that an event advertises.</summary>
internal static class FeaturedModel
{
    /// <summary>A stage that is large enough for mounts.</summary>
    private const string MountStage = "RenderTextureModel_mountPanel";

    /// <summary>
    /// Shows the model of a person or a mount, which the player can turn. The caller must destroy the object that the callback receives.
    /// </summary>
    public static void Show(
        string stage, RawImage picture, string model, ModelUIFactory.UIModelInfo? last, Action<ModelUIFactory.UIModelInfo> callback)
    {
        bool isMount = model.StartsWith("mount", StringComparison.Ordinal);
        string folder = isMount ? ResourceDefine.MountPrefabPath : ResourceDefine.RoleModelPath;
        ModelUIFactory.CreateUIModel(isMount ? MountStage : stage, picture, picture.Node,
            new() { modelId = model, path = folder, needAssemble = false }, lastInfo: last, callback: info =>
            {
                callback(info);
                if (info.oModel.OrNull() is not { } body
                    || TemplateManager.GetTemplateData<MountSkinClientData>()?.GetAll()
                        .FirstOrDefault(skin => skin.model == model) is not { } look)
                    return;
                body.LocalScale = new(look.infoScale);
                body.LocalEulerAngles = new(0, look.rotate, 0);
            });
    }
}
