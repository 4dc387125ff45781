namespace Orrin.Client.Features.Fashion;

/// <summary>An entry of the wardrobe: a fashion, or the skin of a mount.</summary>
public sealed class FashionInfo(FashionType type, string id)
{
    public string id { get; } = id;

    public FashionType type { get; } = type;

    /// <summary>The fashion; null for skins and for unknown ids.</summary>
    public FashionMainTpl? tpl { get; } =
        type is FashionType.FASHION_TYPE_WEAPON or FashionType.FASHION_TYPE_CLOTH or FashionType.FASHION_TYPE_HEAD
            ? TemplateManager.GetTemplateData<FashionMainData>()?.Find(id)
            : null;

    /// <summary>The skin of a mount; null for fashions and for unknown ids.</summary>
    public MountSkinClientTpl? mountTpl { get; } = type == FashionType.FASHION_TYPE_MOUNT
        ? TemplateManager.GetTemplateData<MountSkinClientData>()?.Find(id)
        : null;

    public object? GetTpl() => (object?)tpl ?? mountTpl;
}
