using Orrin.Client.MainView;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Role;
using Orrin.Engine.Platform;

namespace Orrin.Client.Movement;

/// <summary>
/// Beside steering: space leaps, shift sprints as long as it is held, and R gets on the mount or off it. A key works only while its button of the
/// main window would.
/// </summary>
public partial class RoleControl
{
    private bool _wasSprintHeld;

    private void TakeKeys(CRoleObject role)
    {
        var input = World.Input;
        var window = role.mPlayerMainPanel;
        bool holdsSprint = input.IsHeld(Key.LeftShift);
        if (_wasSprintHeld && role.Sprint && (!holdsSprint || input.WasPressed(Key.Space)))
            role.CastQinggong(BtnEventType.Up);
        else if ((holdsSprint || input.WasPressed(Key.Space)) && window.OrNull()?.OffersLeap != false)
            role.CastQinggong(input.WasPressed(Key.Space) ? BtnEventType.Click : BtnEventType.Press);
        _wasSprintHeld = holdsSprint;

        if (input.WasPressed(Key.R) && PlayerMainPanel.Get<RideButtons>() is { OffersRide: true } buttons)
            buttons.OnRideBtnClick(pressed: true);
    }
}
