namespace Orrin.Data.Tables;

/// <summary>The column names a text that the game looks for in all tables of texts.</summary>
public sealed class TextKeyAttribute() : KeyOfAttribute(
    typeof(NameStringData), typeof(SystemStringData), typeof(PropStringData), typeof(UiStringData), typeof(NpcTalkStringData));
