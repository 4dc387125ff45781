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
/// Lets the player speak with people: by a click on them, or by a key with whoever is near. Who is part of a quest goes on with it, who has
/// one offers it, who does something for people does it, and everybody else has something to say. Things are used in the same way.
/// </summary>
public sealed class People : MainBlock
{
    private const float Hearing = 6;
    private const float Beside = 2.5f;
    private const string Person = "npc_";

    /// <summary>What can be done with things, by their buttons; none of them shows unless its thing is near.</summary>
    [NodeName(typeof(Button))]
    private static readonly string[] s_things =
    [
        "UseItem/Frame/CollectBtn", "SceneBoxBtn", "HostageBtn", "WorshipBtn", "AsuraCollect/CollectImage/CollectBtn",
        "AsuraSubmit/CollectImage/CollectBtn", "BorderCollect", "BorderBoomCollect", "BorderBoom",
    ];

    /// <summary>What else one can use without a word. People who have something for the player come first.</summary>
    private static readonly string[] s_boards = ["OfferNpc", "SayGood", "GuildDrink", "Treat"];

    private static readonly GameKey s_act = new("Act", "speaks with people, gathers, uses what is near", Key.E);

    /// <summary>To whom or what a click on a point of the screen leads.</summary>
    public static CNpcObject? FindAt(Vector2 screenPos)
    {
        if (GameScene.mainScene?.mainCamera.OrNull() is not { } camera
            || World.Current.Pick(camera.ScreenToRay(screenPos), GameLayer.Mask_Monster | GameLayer.Mask_NPC) is not { } hit
            || ObjectManager.mObjects.Values.FirstOrDefault(one => one.mFBX == hit.Collider.Node) is not CNpcObject npc || !TakesClicks(npc)
            || IsAnotherPlayer(World.Current.Pick(camera.ScreenToRay(screenPos), GameLayer.Mask_Player, hit.Distance)?.Collider.Node))
            return null;
        return npc;
    }

    private static bool IsAnotherPlayer(Node? body) => body != null && body != ObjectManager.mRole?.mFBX;

    /// <summary>Somebody who can be spoken to.</summary>
    internal static bool IsPerson(CGameObject one) =>
        one is CNpcObject { mNpcInfo: { NpcType: (int)CNpcObject.NpcType.FunctionNpc } row }
        && row.ID.StartsWith(Person, StringComparison.Ordinal);

    /// <summary>People, and things that are there to be used.</summary>
    internal static bool TakesClicks(CGameObject one) => IsPerson(one) || one is CNpcObject
    {
        mNpcInfo: { ButtonName.Length: > 0, NpcType: (int)CNpcObject.NpcType.FunctionNpc or (int)CNpcObject.NpcType.SceneBox }
    };

    protected override void OnFrame()
    {
        if (!s_act.WasPressed || Role is not { } role)
            return;
        if (Array.Exists(s_things, name => ShowsKey(name) && UIManager.GetPanelScript<PlayerMainPanel>()!.TryClick(Need<Button>(name)))
            || UIManager.IsWorldCovered)
            return;
        var person = FindPartner(role.Position);
        if (person is { mNpcInfo.ID: var id } && HasBusiness(id))
            Address(person);
        else if (!Array.Exists(s_boards, Offers) && person != null)
            Address(person);
    }

    /// <summary>Some things are for the key only now and then, such as a keg in the right place.</summary>
    private bool ShowsKey([NodeName(typeof(Button))] string button) => Need(button).Find("Key").OrNull() is not { Active: false };

    private static bool Offers(string button) => PlayerMainPanel.Get<NpcButtons>()?.TryPress(button) == true;

    /// <summary>
    /// With whom a player speaks who stands somewhere: passers-by don't come between him and whoever has something for him.
    /// </summary>
    public static CNpcObject? FindPartner(Vector3 place) => ObjectManager.mObjects.Values.Where(IsPerson).OfType<CNpcObject>()
        .Where(one => MathUtils.Distance2DLessEqual(one.Position, place, Hearing))
        .OrderBy(static one => !HasBusiness(one.mNpcInfo!.ID)).ThenBy(one => Vector3.DistanceSquared(one.Position, place)).FirstOrDefault();

    private static bool HasBusiness(string npc) => FindBusiness(npc) != null || TaskAcceptRecordData.CanAcceptedByNpcId(npc);

    /// <summary>Goes there, and speaks with him or uses it.</summary>
    internal static void Address(CNpcObject npc)
    {
        string id = npc.mNpcInfo!.ID;
        if (FindBusiness(id) is { } quest)
            Role!.Get<QuestRoad>().DoTask(quest.taskNo, byServer: false);
        else
            GoTo(npc, () => Greet(npc, id));
    }

    /// <summary>The quest for which the player has to speak with somebody now.</summary>
    private static TaskRecordItem? FindBusiness(string npc)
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

    private static void GoTo(CNpcObject npc, Action there)
    {
        // What somebody offers may take standing closer than talking does.
        float reach = npc.mNpcInfo is { CallBtnDis: > 0 and var near } ? Math.Min(near, Hearing) : Hearing;
        if (Role is { } role && MathUtils.Distance2DLessEqual(npc.Position, role.Position, reach))
            there();
        else
            FindRoadTool.FindPath($"{GameSceneManager.sceneID}", npc.Position, reach, there, null, Beside, bTransfer: false);
    }

    private static void Greet(CNpcObject npc, string id)
    {
        if (npc.mDynamicUnit is not { } unit || Role?.mDynamicUnit is not { } own)
            return;
        own.LookAt(unit.position);

        // Who is on his way goes on, and things don't turn.
        bool isPerson = IsPerson(npc);
        if (isPerson && !unit.moving)
            unit.LookAt(own.position);
        CheckPosManager.Meet(npc);
        if (TaskAcceptRecordData.CanAcceptedByNpcId(id))
            NpcButtons.AskForQuest(id);
        else if (!Offers(npc.mNpcInfo!.ButtonName) && isPerson)
            CNpcTalk.Greet(npc);
    }
}
