using System.Diagnostics.CodeAnalysis;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>A text that can be set by a key.</summary>
public class UIText : Text
{
    public delegate string? OnQueryString(string? key);

    /// <summary>The key in the layout. Its text shows whenever the widget appears, if <see cref="bTransferred"/> is set.</summary>
    public string m_UIString { get; set; } = "";

    /// <summary>Whether every text that is set is a key.</summary>
    public bool bTransferred { get; set; }

    /// <summary>Looks up the text of a key. If there is none, the key is returned.</summary>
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
