/*
 * Keeps the main window's NPC buttons in step with the areas around the NPCs. CheckNpcIsAdd
 * registers an area whose callback, OnTimerNpcNear, runs when the timer or EnterNow changes
 * isEnter, and when OnCheckRefresh asks for an update. UpdateButton then chooses the area that
 * owns the button, asks IsOffered whether the role may use it, and stores the area for the click
 * handlers in NpcButtons.
 */
using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.MainView;

namespace Orrin.Client.Quests;

public static partial class CheckPosManager
{
    /// <summary>
    /// These names must equal the keys in NpcButtons.npcBtns, because UpdateButton looks the node
    /// up by btnName.
    /// </summary>
    private const string EscortButton = "CallEscort";
    private const string WorshipButton = "Worship";
    private const string QuestButton = "TaskAccept";

    /// <summary>Adds the area around an NPC in which the main window shows its button.</summary>
    /// <param name="_sceneId">The scene in which the button is shown.</param>
    /// <param name="distance">0 for the default.</param>
    /// <param name="bCheckY">Whether the height counts, too.</param>
    public static void CheckNpcIsAdd(
        string npcId, Vector3 npcPos, string btnName, string _sceneId, bool _isAltarNPC, string _NPCstrID,
        float distance, bool bCheckY, int nation) =>
        Add(new()
        {
            npcID = npcId,
            targetPos = npcPos,
            btnName = btnName,
            sceneId = _sceneId,
            isAltarNPC = _isAltarNPC,
            NPCstrID = _NPCstrID,
            distance = distance == 0 ? CheckPos.DefaultDistance : distance,
            bCheckY = bCheckY,
            nation = nation,
            callFunction = OnTimerNpcNear,
        });

    /// <summary>Enters the area of an NPC that the role has just reached, without waiting for the next check.</summary>
    internal static void EnterAreaOf(CGameObject npc)
    {
        // An area already entered is left alone, so its callback doesn't run twice. EnterNow sets
        // isEnter, and the next timer check then sees no change.
        if (ObjectManager.mRole is { } role && s_areas.Find(check => check.NPCstrID == npc.mstrIdent) is { isEnter: false } area
            && area.Contains(role.Position))
            EnterNow(area);
    }

    public static void RemoveNpc(string npcID, string stringId)
    {
        // Skips the areas of quests and guides. The object id decides if the area has one; the NPC
        // id counts only for areas without it.
        if (s_areas.Find(check => check.taskId == -1 && check.GuideId.Length == 0
            && (check.NPCstrID.Length > 0 ? check.NPCstrID == stringId : check.npcID == npcID)) is not { } removed)
            return;
        Remove(removed);
        if (!removed.isEnter)
            return;
        // UpdateButton would choose this area again if it still counted as entered. With the flag
        // cleared and the area off the list, the button passes to another entered area or
        // disappears.
        removed.isEnter = false;
        UpdateButton(removed);
    }

    /// <summary>The function to which a button belongs.</summary>
    public static FuncType GetFuncType(string? btnName) => btnName switch
    {
        EscortButton => FuncType.Escort,
        "GuildDrink" => FuncType.Guild,
        WorshipButton => FuncType.Worship,
        "OfferNpc" => FuncType.Wanted,
        _ => FuncType.None,
    };

    /// <summary>Several NPCs with the same button may stand side by side.</summary>
    internal static CheckPos? NearestWith(string btnName) => ObjectManager.mRole is not { } role ? null
        : s_areas
            .Where(check => check.isEnter && check.btnName == btnName && !check.isAltarNPC)
            .MinBy(check => Vector3.DistanceSquared(check.targetPos, role.Position));

    private static void OnTimerNpcNear(CheckPos check)
    {
        // Entering the area of an altar NPC leaves the button as it is; leaving it still updates
        // the button.
        if (!check.isAltarNPC || !check.isEnter)
            UpdateButton(check);
    }

    private static void UpdateButton(CheckPos check)
    {
        if (PlayerMainPanel.Get<NpcButtons>() is not { } buttons || !buttons.npcBtns.TryGetValue(check.btnName, out var button))
            return;
        // When the role leaves one of two overlapping areas with the same button, the other keeps
        // the button visible. FindLast prefers the area that was added last.
        var enteredArea = check.isEnter ? check : s_areas.FindLast(area =>
            area.isEnter && area.btnName == check.btnName && !area.isAltarNPC);
        button.Active = enteredArea != null && IsOffered(enteredArea);
        // Stored even if the button is hidden because the function isn't offered yet; null if the
        // role is in no such area.
        buttons.activeNpcID[check.btnName] = enteredArea;
    }

    /// <summary>
    /// Without a role nothing is offered. The escort button is refused during a running escort and
    /// otherwise falls through to the general check of its function.
    /// </summary>
    private static bool IsOffered(CheckPos check) => ObjectManager.mRole is { } role && check.btnName switch
    {
        WorshipButton => role.mLevel >= GameConfigManager.GetIntVal("WorshipLimitLevel"),
        QuestButton => TaskAcceptRecordData.CanAcceptedByNpcId(check.npcID),
        EscortButton when role.Get<Escorts>().EscortID != 0 => false,
        _ => role.Get<Functions>().CheckFuncActivity(GetFuncType(check.btnName), showTip: false),
    };
}
