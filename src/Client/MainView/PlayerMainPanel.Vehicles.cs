using Orrin.Client.Combat;
using Orrin.Client.Features.Battles;

namespace Orrin.Client.MainView;

// The buttons for a ram, which replace those for skills.
public partial class PlayerMainPanel
{
    private const string CarrierTimer = "CarrierSkillCD";
    private const int CarrierCooldownSeconds = 3;

    /// <summary>Shows the buttons for a ram in place of the skills, or the skills again.</summary>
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
                TimerManager.AddTimerCount(CarrierTimer, CarrierCooldownSeconds, (remaining, _) => ShowCarrierCooldown(remaining));
        });
        BindButton(Need<Button>("BombSkill"), () => Cast("Border_S2"));
        BindButton(Need<Button>("CarrierDown"), BorderBattle.OnLogicBorderOffVehicle);

        // A role with a ram can neither use basic attacks nor ride, so their keys are free.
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

    private void ShowCarrierCooldown(int remaining)
    {
        Need<Button>("CarrierSkill").Usable = remaining < 1;
        var seconds = Need<Text>("CarrierSkill/EscortSpeedUpCD");
        seconds.Node.Active = remaining >= 1;
        seconds.Content = $"{remaining}";
    }
}
