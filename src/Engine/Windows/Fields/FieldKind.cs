namespace Orrin.Engine.Windows;

/// <summary>What can be typed into a field.</summary>
public enum FieldKind
{
    Text,

    /// <summary>Digits, and a minus at the start.</summary>
    Integer,

    /// <summary>An integer with one point in it.</summary>
    Decimal,

    /// <summary>One word without mark-up characters.</summary>
    Name,

    /// <summary>Shown as dots, and never copied.</summary>
    Password,
}
