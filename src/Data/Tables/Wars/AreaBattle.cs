namespace Orrin.Data.Tables;

/// <summary>The beasts of battles for areas.</summary>
[Asset("AreaBattle")]
public class AreaBattleData : TemplateDict<string, BattleBuilding>;
