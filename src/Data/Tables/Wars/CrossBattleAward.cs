using System.Linq;

namespace Orrin.Data.Tables;

public class CrossBattleAwardTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int LowRank { get; set; }
    public int UpRank { get; set; }
    public string Awards { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The awards of a battle between servers: type 1 by the role's rank, type 2 by victory (1) or defeat (0).</summary>
[Asset("CrossBattleAward")]
public class CrossBattleAwardData : TemplateDict<int, CrossBattleAwardTpl>
{
    public CrossBattleAwardTpl? GetCrossBattleAward(int type, int rank) =>
        data.FirstOrDefault(award => award.Type == type && award.LowRank <= rank && rank <= award.UpRank);
}
