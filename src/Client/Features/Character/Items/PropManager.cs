namespace Orrin.Client.Features.Character;

/// <summary>Finds attributes by id.</summary>
public static class PropManager
{
    public static PropPackNew? GetMarkExtraPack(int id) => TemplateManager.GetTemplateData<MarkLevelExtraData>()?.Find(id);

    /// <summary>Attributes of bian stones and meridians.</summary>
    public static PropPackNew? GetMeridianPack(int id) => TemplateManager.GetTemplateData<BianstoneAttributePackData>()?.Find(id);

    public static PropPackNew? GetRankPropPack(int id) => TemplateManager.GetTemplateData<PeeragePropData>()?.Find(id);

    public static PropPackNew? GetFashionPropPack(int id) => TemplateManager.GetTemplateData<FashionBasePackData>()?.Find(id);

    /// <summary>Decodes an attribute and its value from an id; empty texts for an unknown kind.</summary>
    public static BasePackInfo GetBaseInfo(int packageID)
        => TemplateManager.GetTemplateData<PropAnalysisData>()?.Find(packageID / PropAnalysisTpl.AmountRange) is { } kind
            ? new BasePackInfo(kind.PropName, $"{kind.Step * (packageID % PropAnalysisTpl.AmountRange)}")
            : new BasePackInfo("", "");
}
