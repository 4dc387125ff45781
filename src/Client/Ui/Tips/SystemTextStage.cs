/*
 * Demonstrates the passing messages by opening the SystemText window and running an endless
 * routine on it, which sends a mix of them in rounds whose waits add up to 11 seconds.
 */
namespace Orrin.Client.Ui;

/// <summary>Shows many kinds of passing messages, again and again.</summary>
public sealed class SystemTextStage : PanelStage
{
    protected override void Open() => Start();

    /// <summary>Opens the window and sends messages to it.</summary>
    internal static void Start()
    {
        UIManager.CreatePanel<SystemText>();
        UIManager.CallPanelFunc<SystemText>((panel, _) => panel.StartRoutine(SendMessages((SystemText)panel)));
    }

    private static IEnumerator<Wait?> SendMessages(SystemText window)
    {
        // Alternates between both steps: 12480 is divisible by 3 and drops to 12260, which isn't
        // and rises to 12675, which is again.
        for (int power = 12480; ; power += power % 3 == 0 ? -220 : 415)
        {
            SystemText.AddBroadcast("The river festival begins at dusk. Lanterns can be had at the bridge.");
            window.AddImportantBroadText("Wei Shan has forged the <color=#E8B04A>Autumn Rain</color>!");
            SystemText.AddSpeaker(new("Lin: who comes along to the bamboo mountain?", SystemText.SpeakerType.Normal));
            SystemText.AddSysText("The arena is open");
            SystemText.ShowBattleAbility(power, power + 415);
            // The 0 before the colon is the kind that a click on the icon opens; only the rest is
            // shown.
            window.AddBroadText("0:Zhao Yun sends a red packet", type: SystemText.BroadcastType.RedPacket);
            window.AddBroadText("The northern gate has fallen");
            for (int i = 0; i < 4; i++)
            {
                // The number keeps the texts distinct, since a tip equal to a waiting one is
                // dropped.
                SystemText.ShowNoneSystemText($"You gain {i + 1}20 silver");
                SystemText.ShowMsgTips($"Not enough strength: {i + 1}");
                SystemText.AddBarrage("Well fought!");
                yield return Wait.Seconds(0.5);
            }

            SystemText.ShowVoiceTip(power % 2 == 0);
            window.OpenAchievementTip(1);
            yield return Wait.Seconds(4);
            SystemText.ShowVoiceTip(false);
            window.AddPropChanged("CharacterPanel_ATK", 120);
            // Waits behind the first change and shows half a second after it, in red.
            window.AddPropChanged("CharacterPanel_Hp", -85);
            window.AddGreatBroadText("The <color=#C4472D>Red Dragon</color> wakes");
            yield return Wait.Seconds(5);
        }
    }
}
