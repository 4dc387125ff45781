using Orrin.Client.Features.Character;

namespace Orrin.Client.Features;

/// <summary>Texts for a stone's attributes: its own in one line, then the random ones, then those of its soul.</summary>
public static class StoneWords
{
    private const int RandomGroup = 0;

    public static string Attributes(PackDataViewBaseItem stone) => string.Join('\n',
    [
        LevelAttributes(stone),
        .. from packs in stone.packageDic
           orderby packs.Key
           from pack in packs.Value
           where pack > 0
           let line = UtilsProp.GetPropNameAndValue(PropManager.GetBaseInfo(pack))
           select packs.Key == RandomGroup ? LabelTool.GreenString(line) : LabelTool.YellowString(line),
    ]);

    /// <summary>Only its own attributes, which grow with its level, in a line.</summary>
    public static string LevelAttributes(PackDataViewBaseItem stone)
        => string.Join("   ", UtilsProp.GetPropList(PropManager.GetMeridianPack(stone.basePackage)).Select(UtilsProp.GetPropNameAndValue));

    /// <summary>What the stone needs for its next level; null at the last one.</summary>
    public static int? NeedExp(MeridianItem stone) =>
        TemplateManager.GetTemplateData<BianstoneLevelData>()?.Find(stone.totalLevel + 1)?.NeedExp;
}
