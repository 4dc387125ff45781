using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Framework.Tools;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Death, effects and rejected blows.</summary>
public static partial class ServerCustom
{
    private const int KilledByPlayer = 2;
    private const float MarkSeconds = 2;

    /// <summary>What the server calls effects, and what plays: a skill's show, or a single effect.</summary>
    private static readonly Dictionary<string, (string? Show, string? Effect)> s_effects = new()
    {
        ["Drink_wine"] = ("1001", null),
        ["Level_Up"] = (null, "EModel_Levelup"),
        ["Glory_Level_Up"] = (MessageDefine.GloryUpEffectID, null),
        ["Destory_Turret"] = (MessageDefine.TowerDestroyEffectID, null),
        ["Destory_Base"] = (MessageDefine.BaseLandDestroyEffectID, null),
        ["yanhua"] = (null, "EModel_Fireworks"),
    };

    /// <summary>In a plunder battle nobody is asked where to rise.</summary>
    private static void OnReliveTips(int id, ValueList args, object? context)
    {
        if (GameSceneManager.mode != SceneMode.PlunderBattle)
            ObjectManager.mRole?.OnPromptCallBack(id, args, context);
    }

    /// <summary>The role has died. What is told of who has killed it depends on whether that was a player.</summary>
    private static void on_deadprompt(int id, ValueList args, object? context)
    {
        UIManager.HideAllPanelAboveNormal(false);
        string result = args.GetString(0);
        long time = args.GetInt64(1);
        int kind = args.GetInt32(2);
        if (kind == KilledByPlayer)
            UIManager.CreatePanel<DeadPromptPanel>(
                true, result, time, kind, args.GetWideStr(3), args.GetInt64(6), args.GetInt32(4), args.GetInt32(7), args.GetInt32(5));
        else
            UIManager.CreatePanel<DeadPromptPanel>(true, result, time, kind, args.GetString(3), args.GetInt64(4), -1, args.GetInt32(5), 0);
    }

    private static void on_server_effect(int id, ValueList args, object? context)
    {
        if (ObjectManager.FindObject(args.GetObject(0).ToString()) is not { } target || !s_effects.TryGetValue(args.GetString(1), out var playing))
            return;
        if (playing.Show is { } show)
            PlayEffectContorl.PlayEffect(show, target, null, default, null);
        if (playing.Effect is { } effect)
            EffectControl.PlayEffect(effect, target, -1, 1, 0, null);
    }

    /// <summary>Marks on the small map where somebody was killed. The first value repeats the message's id.</summary>
    private static void on_playerkill(int id, ValueList args, object? context)
    {
        if (args.GetFloat(0) == id)
            MinimapController.AddTimeDelayMark(
                new(new Vector3(args.GetFloat(1), args.GetFloat(2), args.GetFloat(3)), MarkSeconds, "deathmark"));
    }

    /// <summary>The server didn't believe in some hits: notes where it and we have seen everybody.</summary>
    private static void on_skillHitFailed(int id, ValueList args, object? context)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var roleThere = new Vector3(args.GetFloat(3), 0, args.GetFloat(4));
        for (int left = args.GetInt32(5), at = 6; left > 0; left--)
        {
            var ident = args.GetObject(at++);
            if (ident.IsNull())
                continue;
            var there = new Vector3(args.GetFloat(at + 1), 0, args.GetFloat(at + 2));
            if (ObjectManager.FindObject(ident.ToString()) is { } target)
                LogSystem.Log(
                    "SkillCaseError::", " Name:", args.GetWideStr(0), " SKILLID:", args.GetWideStr(1), " STATE:", args.GetInt32(2),
                    " RolePos:", role.Position, " RoleServerPos:", roleThere, " RoleDest:", role.mDestPos,
                    " TarPos:", target.Position, " TarDest:", target.mDestPos,
                    " PosDis:", MathUtils.Distance2D(role.Position, target.Position), " DestDis:", MathUtils.Distance2D(role.mDestPos, target.mDestPos),
                    " TargetServerPos:", there, " TarServerDis:", MathUtils.Distance2D(role.mDestPos, there), " TarType:", args.GetInt32(at));
            at += 3;
        }
    }
}
