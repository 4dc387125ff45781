using Orrin.Client.Role;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>
/// A page of a window or of another page, to which <see cref="PageAttribute"/> adds it. Its layout is loaded when it is first opened. It
/// is hidden when another page takes its place.
/// </summary>
public abstract class Page : SubPanelLogic
{
    /// <summary>The number of this page, for classes with several pages.</summary>
    [NotStored]
    public int Number { get; internal set; }

    internal bool IsInitialized { get; private set; }

    public override void Init()
    {
        IsInitialized = true;
        base.Init();
        BindInputFields();
    }

    public override void Hide()
    {
        base.Hide();
        Pages?.Hide();
    }

    public override void Close()
    {
        base.Close();
        Pages?.Close();
    }

    /// <summary>Whether the player has this page. Called on a separate object without nodes.</summary>
    protected internal virtual bool IsAvailable(CRoleObject role) => true;

    /// <summary>The text of the tab; null for the usual title. Called on a separate object without nodes.</summary>
    protected internal virtual string? TitleFor(CRoleObject role) => null;

    /// <summary>
    /// Whether the player may open the page now. If not, this method tells the player why. Called on a separate object without nodes.
    /// </summary>
    protected internal virtual bool MayOpen(CRoleObject role) => true;

    /// <summary>The button for Enter. Null leaves the key to other pages and windows.</summary>
    protected internal virtual Button? FindEnterButton() => null;

    /// <summary>As <see cref="PanelLogic.OnRole"/>, for the page.</summary>
    protected virtual void OnRole(CRoleObject role) { }

    internal void SetRole(CRoleObject role)
    {
        OnRole(role);
        Pages?.SetRole(role);
    }
}
