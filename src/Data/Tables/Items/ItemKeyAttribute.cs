namespace Orrin.Data.Tables;

/// <summary>The column names items of any kind, with or without counts.</summary>
public sealed class ItemKeyAttribute() : KeyOfAttribute(
    typeof(ItemClientData), typeof(EquipClientData), typeof(JewelData), typeof(EnchantingData), typeof(BianstoneData));
