using System.Diagnostics.CodeAnalysis;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>A text that can be given as a key.</summary>
public class UIText : Text
{
    public delegate string? OnQueryString(string? key);

    /// <summary>The key from the layout, shown whenever the widget appears.</summary>
    public string m_UIString { get; set; } = "";

    /// <summary>Takes every text that is set for a key.</summary>
    public bool bTransferred { get; set; }

    /// <summary>Turns keys into texts; one without a text comes back as it is.</summary>
    public static OnQueryString? moQuery { get; set; }

    [NotStored, AllowNull]
    public string text
    {
        get => Content;
        set
        {
            if (value != Content)
                Content = bTransferred && !string.IsNullOrEmpty(value) && moQuery != null ? moQuery(value)! : value!;
        }
    }

    protected override void OnEnabled()
    {
        if (bTransferred && m_UIString.Length > 0 && moQuery != null)
            Content = moQuery(m_UIString)!;
        base.OnEnabled();
    }
}
