using Orrin.Client.Role;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>
/// A page of a window: a class and a layout of its own, which <see cref="PageAttribute"/> puts there. It is made when the player first
/// chooses it, opens each time he does, and hides when he chooses another.
/// </summary>
public abstract class Page : SubPanelLogic
{
    /// <summary>By which number it was chosen.</summary>
    [NotStored]
    public int Number { get; internal set; }

    internal bool IsMade { get; private set; }

    public override void Init()
    {
        IsMade = true;
        base.Init();
        BindFields();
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

    /// <summary>Whether the player finds the page in its window. Asked before it has any nodes.</summary>
    protected internal virtual bool IsThere(CRoleObject role) => true;

    /// <summary>What its tab says, where that isn't always the same. Asked before it has any nodes.</summary>
    protected internal virtual string? TitleFor(CRoleObject role) => null;

    /// <summary>Whether the player may open it now; if not, the page tells him why. Asked before it has any nodes.</summary>
    protected internal virtual bool MayOpen(CRoleObject role) => true;

    /// <summary>The button that Enter presses while the player could, too; null leaves the key to others.</summary>
    protected internal virtual Button? FindEnterButton() => null;

    /// <summary>
    /// As <see cref="PanelLogic.OnRole"/>: each time the page opens, and again for each new role that comes while it shows.
    /// </summary>
    protected virtual void OnRole(CRoleObject role) { }

    internal void Meet(CRoleObject role)
    {
        OnRole(role);
        Pages?.Meet(role);
    }
}
