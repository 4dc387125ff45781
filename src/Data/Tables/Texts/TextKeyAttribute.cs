namespace Orrin.Data.Tables;

/// <summary>The column has the key of a text, which the game looks for in several tables.</summary>
public sealed class TextKeyAttribute() : KeyOfAttribute(
    typeof(NameStringData), typeof(SystemStringData), typeof(PropStringData), typeof(UiStringData), typeof(NpcTalkStringData));
