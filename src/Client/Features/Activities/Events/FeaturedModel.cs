using Orrin.Client.Resources;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Activities;

/// <summary>Shows somebody or something that an event praises.</summary>
internal static class FeaturedModel
{
    /// <summary>Has room for them.</summary>
    private const string MountStage = "RenderTextureModel_mountPanel";

    /// <summary>The model of a person or mount, which the player can turn. The callback gets what has to be given back.</summary>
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
