/*
 * Handles a server message whose first value says what to display. Healing and buff damage go to
 * DisplayInfo of the object concerned, and a cutscene is started from its table rows, except for
 * one number that shows the role's leap. The values are taken from the message one after another,
 * so each method must keep its order of reading.
 */
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Shows healing, damage without a hit, and cutscenes, as the server reports them.</summary>
public static class MessageHandEffect
{
    private const int LeapShowID = 1000;

    public static void HandingEffectMessage(int id, ValueList args, object? context)
    {
        var message = new MessageValues(args);
        int kind = message.Int();
        switch ((MessageDefine.CustomDisplayType)kind)
        {
            case MessageDefine.CustomDisplayType.CUSTOM_ADD_HP:
                ShowAmount(message, MessageDefine.EHIT_TYPE.PHY_HIT_TYPE_ADDHP, "Effect_AddHP without oid");
                break;
            case MessageDefine.CustomDisplayType.CUSTOM_DEC_HP_WITH_EFFECT:
                ShowAmount(message, MessageDefine.EHIT_TYPE.BUFF_HIT_DECHP, "Effect_DecHP without oid");
                break;
            case MessageDefine.CustomDisplayType.CUSTOM_PLAY_CG:
                PlayCutscene(message.Skip());
                break;
            // Known kinds that show nothing here. They are listed to keep them out of the log of
            // undefined kinds below.
            case MessageDefine.CustomDisplayType.CUSTOM_ADD_EFFECT_TO_OBJ or MessageDefine.CustomDisplayType.CUSTOM_ADD_EFFECT_TO_POS:
                break;
            default:
                LogSystem.Log("no define type", kind);
                break;
        }
    }

    private static void ShowAmount(MessageValues message, MessageDefine.EHIT_TYPE type, string error)
    {
        var ident = message.Identity();
        if (ident.IsNull())
        {
            LogSystem.Log(error);
            return;
        }

        string amount = $"{message.Int()}";
        // Only buff damage goes to the developers' log, and it does so before the check whether
        // the object exists.
        if (type == MessageDefine.EHIT_TYPE.BUFF_HIT_DECHP)
            HurtOutPut.Instance.InPutHurt(amount, ident.ToString());
        if (ObjectManager.FindObject(ident.ToString()) is { } target)
            target.DisplayInfo(amount, (int)type, false, false);
        else
            LogSystem.Log("not find obj", ident);
    }

    private static void PlayCutscene(MessageValues message)
    {
        int cutscene = UtilTools.IntParse(message.Text());
        // The leap has no rows in this lookup and ignores the positions, so it is handled before
        // they are read.
        if (cutscene == LeapShowID)
        {
            ShowLeap();
            return;
        }

        // Reads six numbers, the first position before the second. This happens even if the
        // cutscene turns out to have no steps.
        var (firstPosition, secondPosition) = (ReadPosition(message), ReadPosition(message));
        var steps = TemplateManager.GetTemplateData<CGData>()?.GetCGList(cutscene, []) ?? [];
        if (steps.Count == 0)
            return;
        // The positions from the server only apply to this cutscene, so the shared rows of the table are copied.
        if (steps[0].IsLocal == 0)
        {
            // Only the first two steps get a position from the server. With a single step, the
            // second position is unused.
            steps[0] = steps[0].At(firstPosition);
            if (steps.Count > 1)
                steps[1] = steps[1].At(secondPosition);
        }

        SequenceControl.StarCG(CGMode.SpecialCG, steps);
    }

    private static Vector3 ReadPosition(MessageValues message) => new(message.Float(), message.Float(), message.Float());

    private static void ShowLeap()
    {
        if (ObjectManager.mRole is not { } role || World.Current.Find("GameControl") is not { } control)
            return;
        var show = control.GetOrAddComponent<QinggongShowControl>();
        // The name ends with the name of the enum value for the role's job, not with its number.
        show.SetDatas("lxd" + (RoleJob)role.job, QinggongShowControl.QingGongMode.CloudIsle);
        show.Showtime(null);
    }
}
