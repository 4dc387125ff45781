namespace Orrin.Client.Resources;

/// <summary>The folders of assets.</summary>
public static class ResourceDefine
{
    public const string UIEffectPath = "Prefabs/Effect/UI/";
    public const string RoleHeadPath = "Textures/Interface/Head/";
}
