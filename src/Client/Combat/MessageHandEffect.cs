using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Shows healing, damage by buffs and cutscenes that the server reports outside skills.</summary>
public static class MessageHandEffect
{
    private const int LeapShow = 1000;

    public static void HandingEffectMessage(int id, ValueList args, object? context)
    {
        var message = new MessageValues(args);
        int kind = message.Int();
        switch ((MessageDefine.CustomDisplayType)kind)
        {
            case MessageDefine.CustomDisplayType.CUSTOM_ADD_HP:
                Show(message, MessageDefine.EHIT_TYPE.PHY_HIT_TYPE_ADDHP, "Effect_AddHP without oid");
                break;
            case MessageDefine.CustomDisplayType.CUSTOM_DEC_HP_WITH_EFFECT:
                Show(message, MessageDefine.EHIT_TYPE.BUFF_HIT_DECHP, "Effect_DecHP without oid");
                break;
            case MessageDefine.CustomDisplayType.CUSTOM_PLAY_CG:
                PlayCutscene(message.Skip());
                break;
            case MessageDefine.CustomDisplayType.CUSTOM_ADD_EFFECT_TO_OBJ or MessageDefine.CustomDisplayType.CUSTOM_ADD_EFFECT_TO_POS:
                break;
            default:
                LogSystem.Log("no define type", kind);
                break;
        }
    }

    private static void Show(MessageValues message, MessageDefine.EHIT_TYPE type, string nobody)
    {
        var ident = message.Identity();
        if (ident.IsNull())
        {
            LogSystem.Log(nobody);
            return;
        }

        string amount = $"{message.Int()}";
        if (type == MessageDefine.EHIT_TYPE.BUFF_HIT_DECHP)
            HurtOutPut.Instance.InPutHurt(amount, ident.ToString());
        if (ObjectManager.FindObject(ident.ToString()) is { } one)
            one.DisplayInfo(amount, (int)type, false, false);
        else
            LogSystem.Log("not find obj", ident);
    }

    private static void PlayCutscene(MessageValues message)
    {
        int first = UtilTools.IntParse(message.Text());
        if (first == LeapShow)
        {
            ShowLeap();
            return;
        }

        var (place, second) = (Place(message), Place(message));
        var steps = TemplateManager.GetTemplateData<CGData>()?.GetCGList(first, []) ?? [];
        if (steps.Count == 0)
            return;
        // The places from the server only count this time, so the shared rows of the table are copied.
        if (steps[0].IsLocal == 0)
        {
            steps[0] = steps[0].At(place);
            if (steps.Count > 1)
                steps[1] = steps[1].At(second);
        }

        SequenceControl.StarCG(CGMode.SpecialCG, steps);
    }

    private static Vector3 Place(MessageValues message) => new(message.Float(), message.Float(), message.Float());

    private static void ShowLeap()
    {
        if (ObjectManager.mRole is not { } role || World.Current.Find("GameControl") is not { } control)
            return;
        var show = control.GetOrAddComponent<QinggongShowControl>();
        show.SetDatas("lxd" + (RoleJob)role.job, QinggongShowControl.QingGongMode.CloudIsle);
        show.Showtime(null);
    }
}
