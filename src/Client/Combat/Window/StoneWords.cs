using Orrin.Client.Features.Character;

namespace Orrin.Client.Combat;

/// <summary>What a stone grants, as lines: its own attributes, then those that came by chance, then those of its soul.</summary>
public static class StoneWords
{
    private const int ByChance = 0;

    public static string Attributes(PackDataViewBaseItem stone) => string.Join('\n',
    [
        .. UtilsProp.GetPropList(PropManager.GetMeridianPack(stone.basePackage)).Select(UtilsProp.GetPropNameAndValue),
        .. from packs in stone.packageDic
           orderby packs.Key
           from pack in packs.Value
           where pack > 0
           let line = UtilsProp.GetPropNameAndValue(PropManager.GetBaseInfo(pack))
           select packs.Key == ByChance ? LabelTool.GreenString(line) : LabelTool.YellowString(line),
    ]);

    /// <summary>What the stone needs for its next level; null at the last one.</summary>
    public static int? NeedExp(MeridianItem stone) => TemplateManager.GetTemplateData<BianstoneLevelData>()?.Find(stone.totalLevel + 1)?.NeedExp;
}
