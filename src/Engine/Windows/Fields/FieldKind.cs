namespace Orrin.Engine.Windows;

/// <summary>What can be typed into a field.</summary>
public enum FieldKind
{
    Text,

    /// <summary>Digits, and a minus at the start.</summary>
    Integer,

    /// <summary>Digits, a minus at the start, and one decimal point.</summary>
    Decimal,

    /// <summary>One word without mark-up characters.</summary>
    Name,

    /// <summary>Shown as dots, and never copied.</summary>
    Password,
}
