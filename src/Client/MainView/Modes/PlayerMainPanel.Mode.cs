using Orrin.Client.Role;

namespace Orrin.Client.MainView;

public partial class PlayerMainPanel
{
    private ModeBlock? _mode;

    /// <summary>Lets the block for this kind of scene change the window, until the role leaves.</summary>
    public void EnterMode(CRoleObject role, MainMode mode)
    {
        _mode = _blocks.OfType<ModeBlock>().FirstOrDefault(block => block.Modes.Contains(mode));
        if (_mode != null)
            _mode.Enter(role, mode);
    }

    private void ExitMode()
    {
        var mode = _mode;
        _mode = null;
        if (mode != null)
            mode.End();
    }
}
