/*
 * Reacts to messages about fights: it shows the death prompt, plays effects, marks deaths on the
 * minimap and logs rejected hits. The handlers read their values through MessageValues, where each
 * call moves on to the next value, so the order of the reads must match the order in the message.
 * A read past the end throws and ends the handler. Effects go by name through s_effects, and a
 * gain of glory for the player's own role continues into ShowGloryGains.
 */
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Deaths, effects and rejected hits.</summary>
public static partial class ServerCustom
{
    private const int KillerIsPlayer = 2;
    private const float DeathMarkSeconds = 2;

    /// <summary>The effects of the server by name, and what the client plays for them: a row of PlayEffect, or a single effect.</summary>
    private static readonly Dictionary<string, (string? Show, string? Effect)> s_effects = new()
    {
        ["Drink_wine"] = ("1001", null),
        ["Level_Up"] = (null, "EModel_Levelup"),
        ["Glory_Level_Up"] = (MessageDefine.GloryUpEffectID, null),
        ["Destory_Turret"] = (MessageDefine.TowerDestroyEffectID, null),
        ["Destory_Base"] = (MessageDefine.BaseLandDestroyEffectID, null),
        ["yanhua"] = (null, "EModel_Fireworks"),
    };

    /// <summary>The role has revived. Plunder battles have messages of their own for that.</summary>
    private static void OnReliveTips(int id, ValueList args, object? context)
    {
        // The message is passed on with its values unread, and is dropped if there is no role.
        if (GameSceneManager.mode != SceneMode.PlunderBattle)
            ObjectManager.mRole?.OnPromptCallBack(id, args, context);
    }

    /// <summary>The role has died. The values about the killer differ between players and monsters.</summary>
    private static void on_deadprompt(int id, ValueList args, object? context)
    {
        var message = new MessageValues(args);
        // The tuple is evaluated from left to right, which matches the message. The second value
        // isn't needed, but must be read to reach the kind of killer.
        var (choices, _, killerKind) = (message.Text(), message.Long(), message.Int());
        DeadPromptPanel.Death death;
        if (killerKind == KillerIsPlayer)
        {
            string killer = message.WideText();
            message.Int(); // the killer's nation
            // The mode comes before the last two values in the message but is the last argument of
            // Death, so it has to be read into a variable first.
            int mode = message.Int();
            death = new(choices, killerKind, killer, message.Long(), message.Int(), mode);
        }
        else
        {
            death = new(choices, killerKind, message.Text(), message.Long(), message.Int());
        }
        // Done before the prompt is created, so that this call can't hide the prompt too.
        UIManager.HideAllPanelAboveNormal(false);
        UIManager.CreatePanel<DeadPromptPanel>(prompt => prompt.ShowKilledContent(death));
    }

    private static void on_server_effect(int id, ValueList args, object? context)
    {
        var message = new MessageValues(args);
        // An unknown object or effect name ends the handling without an error, so a new effect of
        // the server stays invisible until it has an entry in s_effects.
        if (ObjectManager.FindObject(message.Identity().ToString()) is not { } target
            || !s_effects.TryGetValue(message.Text(), out var clientEffect))
            return;
        // An entry fills one of its two parts, and that part decides which player is used.
        // Level_Up, for example, has only an Effect and skips this step.
        if (clientEffect.Show is { } show)
            PlayEffectContorl.PlayEffect(show, target, null, default, null);
        if (clientEffect.Effect is { } effect)
            EffectControl.PlayEffect(effect, target, -1, 1, 0, null);
        // The levels are optional values that follow the name. The gains are shown only for the
        // player's own role, while the effect itself plays on other targets too. If the former
        // level is missing, an empty text stands in for it.
        if (clientEffect.Show == MessageDefine.GloryUpEffectID && target == ObjectManager.mRole && message.HasMore)
            ShowGloryGains(message.Text(), message.HasMore ? message.Text() : "");
    }

    /// <summary>Shows the attributes that a new level of glory adds.</summary>
    private static void ShowGloryGains(string level, string before)
    {
        var levels = TemplateManager.GetTemplateData<GloryLevelPropData>();
        if (levels?.GetGloryPackage(level) is not { } now)
            return;
        // If the former level has no row, the gains are measured against a newly created one.
        var last = levels.Find(before) ?? new();
        (string Name, int Gain)[] gains = [("HPAdd", now.HPAdd - last.HPAdd), ("AttackAdd", now.AttackAdd - last.AttackAdd),
            ("DefendAdd", now.DefendAdd - last.DefendAdd)];
        // Gains of 0 or less are left out. If HPAdd rises from 300 to 500 and AttackAdd stays at
        // 40, only the 200 for HPAdd is shown.
        string text = string.Join("  ", gains.Where(static gain => gain.Gain > 0)
            .Select(static gain => UtilsProp.GetPropNameAndValue(new(gain.Name, $"{gain.Gain}"))));
        // Without any gain there is no text, and no empty tip appears.
        if (text.Length > 0)
            SystemText.ShowMsgTips(text);
    }

    /// <summary>Marks the position of a death on the minimap. The first value is the message's id again.</summary>
    private static void on_playerkill(int id, ValueList args, object? context)
    {
        var message = new MessageValues(args);
        // The id arrives as a float and is compared as one. If it differs, the position isn't read
        // and no mark is added. The three reads below fill X, Y and Z in that order.
        if (message.Float() == id)
            MinimapController.AddTimeDelayMark(new(new Vector3(message.Float(), message.Float(), message.Float()), DeathMarkSeconds,
                "deathmark"));
    }

    /// <summary>Logs where the fighters of rejected hits are, on the server and on the client.</summary>
    private static void on_skillHitFailed(int id, ValueList args, object? context)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var message = new MessageValues(args);
        // Positions of the server come as X and Z only, so Y is set to 0.
        var (caster, skill, state, roleServerPosition) = (message.WideText(), message.WideText(), message.Int(),
            new Vector3(message.Float(), 0, message.Float()));
        // Each round reads at least one value, so a count that is too high ends with an exception
        // at the end of the message instead of looping on. A count of 0 or less logs nothing.
        for (int left = message.Int(); left > 0; left--)
        {
            var ident = message.Identity();
            // A null identity counts as a whole entry: no type or position is read for it, and the
            // next value is taken as the next identity.
            if (ident.IsNull())
                continue;
            // Read before the target is looked up, because the values must be consumed even if the
            // client doesn't know the target. Otherwise the next entry would start in the wrong
            // place.
            var (type, targetServerPosition) = (message.Int(), new Vector3(message.Float(), 0, message.Float()));
            if (ObjectManager.FindObject(ident.ToString()) is { } target)
                LogSystem.Log(
                    "SkillCaseError::", " Name:", caster, " SKILLID:", skill, " STATE:", state,
                    " RolePos:", role.Position, " RoleServerPos:", roleServerPosition, " RoleDest:", role.mDestPos,
                    " TarPos:", target.Position, " TarDest:", target.mDestPos,
                    " PosDis:", MathUtils.Distance2D(role.Position, target.Position), " DestDis:",
                    MathUtils.Distance2D(role.mDestPos, target.mDestPos),
                    " TargetServerPos:", targetServerPosition, " TarServerDis:", MathUtils.Distance2D(role.mDestPos, targetServerPosition),
                    " TarType:", type);
        }
    }
}
