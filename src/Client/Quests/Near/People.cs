using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Scene;
using Orrin.Engine.Picking;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Quests;

/// <summary>
/// Lets the player talk to NPCs, by a click or with a key if they are near. An NPC continues its quest, offers a new one or opens its
/// function, and otherwise just greets. Objects are used in the same way.
/// </summary>
public sealed class People : MainBlock
{
    private const float TalkDistance = 6;
    private const float StopDistance = 2.5f;
    private const string PersonPrefix = "npc_";

    /// <summary>The buttons of actions nearby, in the order in which the key tries them.</summary>
    [NodeName(typeof(Button))]
    private static readonly string[] s_actionButtons =
    [
        "UseItem/Frame/CollectBtn", "SceneBoxBtn", "HostageBtn", "WorshipBtn", "AsuraCollect/CollectImage/CollectBtn",
        "AsuraSubmit/CollectImage/CollectBtn", "BorderCollect", "BorderBoomCollect", "BorderBoom",
    ];

    /// <summary>Other buttons that the key can click. NPCs with a quest for the player come first.</summary>
    private static readonly string[] s_functionButtons = ["OfferNpc", "SayGood", "GuildDrink", "Treat"];

    private static readonly GameKey s_act = new("Act", "speaks with people, gathers, uses what is near", Key.E);

    /// <summary>The NPC or usable object at a point of the screen.</summary>
    public static CNpcObject? FindAt(Vector2 screenPos)
    {
        if (GameScene.mainScene?.mainCamera.OrNull() is not { } camera
            || World.Current.Pick(camera.ScreenToRay(screenPos), GameLayer.Mask_Monster | GameLayer.Mask_NPC) is not { } hit
            || ObjectManager.mObjects.Values.FirstOrDefault(obj => obj.mFBX == hit.Collider.Node) is not CNpcObject npc || !TakesClicks(npc)
            || IsAnotherPlayer(World.Current.Pick(camera.ScreenToRay(screenPos), GameLayer.Mask_Player, hit.Distance)?.Collider.Node))
            return null;
        return npc;
    }

    private static bool IsAnotherPlayer(Node? model) => model != null && model != ObjectManager.mRole?.mFBX;

    /// <summary>Whether the player can talk to the object.</summary>
    internal static bool IsPerson(CGameObject obj) =>
        obj is CNpcObject { mNpcInfo: { NpcType: (int)CNpcObject.NpcType.FunctionNpc } row }
        && row.ID.StartsWith(PersonPrefix, StringComparison.Ordinal);

    /// <summary>Whether a click on the object talks to it or uses it.</summary>
    internal static bool TakesClicks(CGameObject obj) => IsPerson(obj) || obj is CNpcObject
    {
        mNpcInfo: { ButtonName.Length: > 0, NpcType: (int)CNpcObject.NpcType.FunctionNpc or (int)CNpcObject.NpcType.SceneBox }
    };

    protected override void OnFrame()
    {
        if (!s_act.WasPressed || Role is not { } role)
            return;
        if (Array.Exists(s_actionButtons, name => HasKey(name) && UIManager.GetPanelScript<PlayerMainPanel>()!.TryClick(Need<Button>(name)))
            || UIManager.IsWorldCovered)
            return;
        var person = FindPerson(role.Position);
        if (person is { mNpcInfo.ID: var id } && HasQuest(id))
            TalkTo(person);
        else if (!Array.Exists(s_functionButtons, TryClickButton) && person != null)
            TalkTo(person);
    }

    /// <summary>False while the button's key label is hidden, as for a keg that would hit nothing.</summary>
    private bool HasKey([NodeName(typeof(Button))] string button) => Need(button).Find("Key").OrNull() is not { Active: false };

    private static bool TryClickButton(string button) => PlayerMainPanel.Get<NpcButtons>()?.TryPress(button) == true;

    /// <summary>An NPC near a position to talk to: the nearest one with a quest for the player, or else the nearest.</summary>
    public static CNpcObject? FindPerson(Vector3 position) => ObjectManager.mObjects.Values.Where(IsPerson).OfType<CNpcObject>()
        .Where(obj => MathUtils.Distance2DLessEqual(obj.Position, position, TalkDistance))
        .OrderBy(static obj => !HasQuest(obj.mNpcInfo!.ID)).ThenBy(obj => Vector3.DistanceSquared(obj.Position, position)).FirstOrDefault();

    private static bool HasQuest(string npc) => FindQuest(npc) != null || TaskAcceptRecordData.CanAcceptedByNpcId(npc);

    /// <summary>Walks to an NPC or object, and talks to it or uses it.</summary>
    internal static void TalkTo(CNpcObject npc)
    {
        string id = npc.mNpcInfo!.ID;
        if (FindQuest(id) is { } quest)
            Role!.Get<QuestRoad>().DoTask(quest.taskNo, byServer: false);
        else
            GoTo(npc, () => Greet(npc, id));
    }

    /// <summary>The quest whose current step is to talk to this NPC.</summary>
    private static TaskRecordItem? FindQuest(string npc)
    {
        if (Role is not { } role)
            return null;
        foreach (var row in role.Get<QuestLog>().taskRecordData.GetAllData().Values)
            if (row.Template is { } quest && row.taskStage switch
                {
                    TaskStages.TASK_STAGE_LOCK => quest.ActiveTaskNpc == npc,
                    TaskStages.TASK_STAGE_SUBMIT => quest.SubmitTaskNpc == npc,
                    TaskStages.TASK_STAGE_ACTIVE => quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_TALK
                        && TaskManager.LinkOf(quest, row.taskStage).Split(',')[0] == npc,
                    _ => false,
                })
                return row;
        return null;
    }

    private static void GoTo(CNpcObject npc, Action onArrival)
    {
        // An NPC's function may need a shorter distance than talking.
        float distance = npc.mNpcInfo is { CallBtnDis: > 0 and var buttonDistance } ? Math.Min(buttonDistance, TalkDistance) : TalkDistance;
        if (Role is { } role && MathUtils.Distance2DLessEqual(npc.Position, role.Position, distance))
            onArrival();
        else
            FindRoadTool.FindPath($"{GameSceneManager.sceneID}", npc.Position, distance, onArrival, null, StopDistance, bTransfer: false);
    }

    private static void Greet(CNpcObject npc, string id)
    {
        if (npc.mDynamicUnit is not { } unit || Role?.mDynamicUnit is not { } roleUnit)
            return;
        roleUnit.LookAt(unit.position);

        // Walking NPCs go on, and objects don't turn.
        bool isPerson = IsPerson(npc);
        if (isPerson && !unit.moving)
            unit.LookAt(roleUnit.position);
        CheckPosManager.EnterAreaOf(npc);
        if (TaskAcceptRecordData.CanAcceptedByNpcId(id))
            NpcButtons.AskForQuest(id);
        else if (!TryClickButton(npc.mNpcInfo!.ButtonName) && isPerson)
            CNpcTalk.Greet(npc);
    }
}
