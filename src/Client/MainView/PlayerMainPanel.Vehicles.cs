using Orrin.Client.Combat;
using Orrin.Client.Features.Battles;

namespace Orrin.Client.MainView;

// The buttons for a war machine, which replace those for skills.
public partial class PlayerMainPanel
{
    private const string CarrierTimer = "CarrierSkillCD";
    private const int CarrierSeconds = 3;

    /// <summary>Shows the buttons for the machine that the role uses, in place of the skills.</summary>
    public void ShowCarrierControl(bool visible)
    {
        Need("CarrierPanel").Active = visible;
        Need("BombSkill").Active = Role?.Get<BorderBattle>().TransState == 2;
        Get<SkillBar>()?.SetSkillBtnState(!visible);
    }

    private void InitCarrierButton()
    {
        BindButton(Need<Button>("CarrierSkill"), () =>
        {
            if (Cast("Border_S1"))
                TimerManager.AddTimerCount(CarrierTimer, CarrierSeconds, (left, _) => CountCarrier(left));
        });
        BindButton(Need<Button>("BombSkill"), () => Cast("Border_S2"));
        BindButton(Need<Button>("CarrierDown"), BorderBattle.OnLogicBorderOffVehicle);

        // They have the keys of the skills that they replace.
        BindKey(GameKey.Find("Strike")!, Need<Button>("CarrierSkill"));
        BindKey(GameKey.Find("Ride")!, Need<Button>("CarrierDown"));
    }

    private static bool Cast(string skill)
    {
        if (SkillControl.GetSkillCD(skill) > 0)
            return false;
        SkillControl.CastSkill(skill);
        return true;
    }

    private void CountCarrier(int left)
    {
        Need<Button>("CarrierSkill").Usable = left < 1;
        var seconds = Need<Text>("CarrierSkill/EscortSpeedUpCD");
        seconds.Node.Active = left >= 1;
        seconds.Content = $"{left}";
    }
}
