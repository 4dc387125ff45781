namespace Orrin.Client.Scene;

/// <summary>Finds the camera and music settings of a scene by its resource.</summary>
public static class SceneConfigManager
{
    public static SceneConfig? GetCameraInfo(string? strID) =>
        !string.IsNullOrEmpty(strID) && TemplateManager.GetTemplateData<SceneConfigData>() is { } table && table.HasTemplate(strID)
            ? table.GetTemplate(strID)
            : null;
}
