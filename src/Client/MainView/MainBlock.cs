using Orrin.Client.Role;

namespace Orrin.Client.MainView;

/// <summary>
/// A part of the main window that belongs to one feature. The window finds all classes that derive from this, and adds them to its own
/// node, so that a block can find the window's nodes by name. Other code gets a block with
/// <c>PlayerMainPanel.Get&lt;SkillBar&gt;()</c>.
/// </summary>
[Layout(nameof(PlayerMainPanel))]
public abstract class MainBlock : UIBase
{
    internal static readonly Type[] Types =
        [.. typeof(MainBlock).Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(MainBlock)) && !type.IsAbstract)
            .OrderBy(static type => type.Name)];

    protected static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Called once, when the window is made. Bind buttons here.</summary>
    protected internal virtual void OnInit() { }

    /// <summary>
    /// Called when a role is ready in a scene. Each scene has a new role, and the window has returned to its normal state before.
    /// </summary>
    protected internal virtual void OnReady(CRoleObject role) { }

    /// <summary>Called at the end of the role's stay in a scene.</summary>
    protected internal virtual void OnLeave() { }

    /// <summary>Lets the block handle Escape, for example to close what it has opened above the world. False passes it on.</summary>
    protected internal virtual bool TryClose() => false;

    /// <summary>Calls the action now and on each change of a property, until the role or the window ends.</summary>
    protected void Observe(CRoleObject role, string property, Action update)
    {
        update();
        role.Changes(property).Add(this, _ => update());
    }
}
