namespace Orrin.Client.Features.Character;

/// <summary>Finds the attributes that a number stands for.</summary>
public static class PropManager
{
    public static PropPackNew? GetMarkExtraPack(int id) => TemplateManager.GetTemplateData<MarkLevelExtraData>()?.Find(id);

    /// <summary>What bian stones and meridians grant.</summary>
    public static PropPackNew? GetMeridianPack(int id) => TemplateManager.GetTemplateData<BianstoneAttributePackData>()?.Find(id);

    public static PropPackNew? GetRankPropPack(int id) => TemplateManager.GetTemplateData<PeeragePropData>()?.Find(id);

    public static PropPackNew? GetFashionPropPack(int id) => TemplateManager.GetTemplateData<FashionBasePackData>()?.Find(id);

    /// <summary>The attribute that an encoded id stands for; empty texts for an unknown kind.</summary>
    public static BasePackInfo GetBaseInfo(int packageID)
        => TemplateManager.GetTemplateData<PropAnalysisData>()?.Find(packageID / PropAnalysisTpl.AmountRange) is { } kind
            ? new BasePackInfo(kind.PropName, $"{kind.Step * (packageID % PropAnalysisTpl.AmountRange)}")
            : new BasePackInfo("", "");
}
