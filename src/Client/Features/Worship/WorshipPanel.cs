/*
 * Shows the window of a statue, moves the camera to its model and runs one worship request at a
 * time. Show stores the statue and the award row, without which no request goes out. A worship
 * button leads through StartWorship to Send, and Honours raises the server's answer to
 * WorshipCallBack, which after a success starts the timer for WorshipEffectCallBack. Send clears
 * _animationEnd, and a failed answer or the end of that timer sets it again.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Worship;

/// <summary>The window of an outstanding player's statue. Worshipping it brings awards, a few times a day.</summary>
public sealed class WorshipPanel : PanelLogic
{
    private const string AwardTimer = "WorshipEffect";
    private const float AwardDelaySeconds = 1.5f;

    /// <summary>The camera's position and rotation, relative to the statue.</summary>
    private static readonly Vector3 s_cameraPos = new(-1.02f, 1.35f, 3.06f), s_cameraRot = new(2.017f, 166.5f, 0);

    /// <summary>Visitors would stand before the camera.</summary>
    private const int HiddenLayers = GameLayer.Mask_Player | GameLayer.Mask_NPC | GameLayer.Mask_Monster;

    private CNpcObject? _cNpc;
    private TplWorship? _tplWorship;
    /// <summary>
    /// Set only while this window holds the camera, so null tells OnClose that there is nothing to
    /// give back.
    /// </summary>
    private FirstPersonCameraControl? _camera;
    /// <summary>
    /// Kept from the request, because the answer carries only a result, while the effect and the
    /// awards depend on the kind.
    /// </summary>
    private EmCostType _worshipType;
    private CRoleObject? _visitor;

    /// <summary>True while neither a request nor its award is pending.</summary>
    private bool _animationEnd = true;

    /// <summary>
    /// The role's property counts the used worships: with a limit of 3 and 1 used, 2 are left.
    /// Without a role, 0 counts as used.
    /// </summary>
    private static int TimesLeft =>
        GameConfigManager.GetIntVal("WorshipTimes") - (ObjectManager.mRole?.IntOf(ObjPropDefine.PropWorshipTimes, 0) ?? 0);

    /// <summary>Closes the window again without a statue, or without awards for the player's level.</summary>
    [OpenWith]
    public void Show(CGameObject? statue)
    {
        // Null and objects of another type both become null here, and a missing role asks for the
        // row of level 0. The test below handles a failure of either lookup.
        _cNpc = statue as CNpcObject;
        _tplWorship = TemplateManager.GetTemplateData<WorshipData>()?.GetTplWorshipByLevel(ObjectManager.mRole?.mLevel ?? 0);
        if (_cNpc == null || _tplWorship == null)
        {
            ShowTipText("EM_WORSHIP_RESULT_TARGET_NOT_FOUND");
            HideSelf();
            return;
        }

        _cNpc.Changes(ObjPropDefine.PropWorshipValue).Add(this, _ => BeWorshipNumChanged());
        BeWorshipNumChanged();
        // Needs _cNpc, whose identity SetCameraPos reads without a null check.
        SetCameraPos();
        ShowWorshipInfo(_cNpc, _tplWorship);
    }

    protected override void OnInit()
    {
        BindButton("SMCloseBtn", HideSelf);
        BindButton("WhatBtn", () => Need("What").Active = true);
        BindButton(Need<Button>("What"), () => Need("What").Active = false, ButtonAniType.none);
        BindButton("TipCancelBtn", () => Need("What").Active = false);
        BindButton("freeWorshipBtn", () => StartWorship(EmCostType.FREE_WORSHIP));
        BindButton("coinWorshipBtn", () => StartWorship(EmCostType.COST_WORSHIP));
        BindButton("addFriendBtn", () =>
        {
            if (_cNpc is { } statue)
                ObjectManager.mRole?.Get<Friendships>().AddFriend(statue.Name);
        });
    }

    /// <summary>
    /// The first call after a close stores the role and so passes the test. A later call passes
    /// only with the same object.
    /// </summary>
    protected override void OnRole(CRoleObject role)
    {
        // After a lost connection the statue is another object, and no answer comes any more.
        if ((_visitor ??= role) != role)
        {
            HideSelf();
            return;
        }
        role.Changes(ObjPropDefine.PropWorshipTimes).Add(this, _ => WorshipNumChanged());
        role.Get<Honours>().Answered.Add(this, WorshipCallBack);
        WorshipNumChanged();
    }

    protected override void OnClose(bool forceClose)
    {
        // If the player closes the window, a pending award is still shown.
        if (forceClose)
            TimerManager.Destroy(AwardTimer);
        AwardCells.Recycle(Need("freeAwardContainer"));
        AwardCells.Recycle(Need("coinAwardContainer"));
        if (_camera != null)
        {
            CameraGlide.Begin(_camera.Node, _camera.ViewField);
            // The override ends with the same owner that began it, and the control that
            // SetCameraPos switched off runs again.
            _camera.Lens.EndOverride(this);
            _camera.Enabled = true;
        }

        // With both fields empty, the next opening can take the camera again and accept a new role
        // object.
        _camera = null;
        _visitor = null;
    }

    /// <summary>
    /// Only a text of exactly two parts has an amount: "x:500" gives 500, while "" and "x:5:1" give
    /// 0.
    /// </summary>
    private static int AmountOf(string cost) => cost.Split(':') is [_, var amount] ? UtilTools.IntParse(amount) : 0;

    /// <summary>
    /// The row separates awards by semicolons, but the list is built from commas: "a:1;b:2" becomes
    /// "a:1,b:2". A missing row or text gives an empty string.
    /// </summary>
    private string AwardOf(EmCostType kind) =>
        (kind == EmCostType.COST_WORSHIP ? _tplWorship?.costGainItems : _tplWorship?.freeGainItems)?.Replace(';', ',') ?? "";

    /// <summary>Moves the camera to the statue, if its model has loaded.</summary>
    private void SetCameraPos()
    {
        // Nothing is changed until all tests pass, so after an early return OnClose leaves the
        // camera alone. The test of _camera prevents a second takeover.
        if (_camera != null || !SpecialCullingManager.woshipNpcModelDic.TryGetValue(_cNpc!.mstrIdent, out var model) || model == null
            || Instance.Get<FirstPersonCameraControl>().OrNull() is not { } camera)
            return;
        CameraGlide.Begin(camera.Node, camera.ViewField);
        camera.Enabled = false;
        // The offset turns with the model, so the view shows the same side wherever the statue
        // faces. For an unrotated model at (10, 0, 5) the camera goes to (8.98, 1.35, 8.06).
        camera.Node.Position = model.Position + Vector3.Transform(s_cameraPos, model.Rotation);
        camera.Node.Rotation = model.Rotation * Angles.FromEuler(s_cameraRot);
        camera.Lens.Override(this, MaskRule.Without, HiddenLayers);
        _camera = camera;
    }

    private void ShowWorshipInfo(CNpcObject statue, TplWorship row)
    {
        // The type's own name is the key of the title, except for kings, who have one for each
        // nation: nation 2 gives WorshipType_King2. A king of another nation gets an empty key.
        BindText("TitleName", statue.worshipType != EmWorshipType.EM_WORSHIP_TYPE_KING ? $"{statue.worshipType}"
            : statue.Nation is 1 or 2 ? $"WorshipType_King{statue.Nation}"
            : "");
        Need<Text>("Name").Content = Text.Escape(statue.Name);
        Need<Text>("ConsumeNum").Content = $"{AmountOf(row.costItems):N0}";
        Need<Text>("freeCostItem").Content = $"{AmountOf(row.FreeCostItems):N0}";
        AwardCells.Show(Need("freeAwardContainer"), AwardManager.ConvertToList(AwardOf(EmCostType.FREE_WORSHIP)));
        AwardCells.Show(Need("coinAwardContainer"), AwardManager.ConvertToList(AwardOf(EmCostType.COST_WORSHIP)));
        // Hidden without a role, at the player's own statue and for a name that is already in the
        // friend list.
        Need("addFriendBtn").Active = ObjectManager.mRole is { } role && role.Name != statue.Name
            && !role.Get<Friendships>().IsInFriendList(statue.Name);
    }

    private void BeWorshipNumChanged() =>
        BindTextFormat(Need<Text>("Time"), "WorshipPanel_Desc01", _cNpc?.IntOf(ObjPropDefine.PropWorshipValue, 0));

    private void WorshipNumChanged() =>
        BindTextFormat(Need<Text>("Chance"), "WorshipPanel_Desc02", $"{TimesLeft}/{GameConfigManager.GetIntVal("WorshipTimes")}");

    private void StartWorship(EmCostType kind)
    {
        if (!_animationEnd || _tplWorship is not { } row || ObjectManager.mRole is not { } role)
            return;
        if (TimesLeft < 1)
        {
            ShowTipText("WorshipPanel_NoHaveCnt");
            return;
        }

        (CapitalType currency, string cost) = kind == EmCostType.FREE_WORSHIP
            ? (CapitalType.CAPITAL_COPPER, row.FreeCostItems)
            : (CapitalType.CAPITAL_TRADE_SILVER, row.costItems);
        // Send is both the callback and the direct call. It tests _animationEnd itself, so once
        // one of them has sent a request, the other does nothing.
        if (role.Get<Purse>().HaveEnoughMoney(currency, AmountOf(cost), jumpTo: true, () => Send(kind), showTip: true))
            Send(kind);
    }

    private void Send(EmCostType kind)
    {
        if (!_animationEnd || _cNpc is not { } statue || !IsShow())
            return;
        // Cleared before the message goes out, so further clicks are refused until the answer, or
        // until the awards after a success.
        _animationEnd = false;
        _worshipType = kind;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_OFFICER_WORSHIP, ObjectID.FromString(statue.mstrIdent), kind);
    }

    private void WorshipCallBack(EmResult result)
    {
        if (result == EmResult.EM_WORSHIP_RESULT_SUCCEED)
        {
            if (_cNpc is { } statue)
                EffectControl.PlayPosEffect(
                    _worshipType == EmCostType.COST_WORSHIP ? "EModel_Worship03" : "EModel_Worship02", statue.Position);
            // The list is made now and handed to the timer, so the awards shown later don't depend
            // on the row or kind that the window holds by then.
            var awards = AwardManager.ConvertToList(AwardOf(_worshipType));
            TimerManager.Destroy(AwardTimer);
            TimerManager.AddTimer(AwardTimer, AwardDelaySeconds, _ => WorshipEffectCallBack(awards));
            return;
        }

        // No award follows a failure, so the player may try again at once.
        _animationEnd = true;
        // Too great a distance has its own text, and other defined results use their name as the
        // key. A lack of resources and undefined numbers show no tip here.
        if (result == EmResult.EM_WORSHIP_RESULT_DIS_TO_FAR)
            ShowTipText("WorshipResult_ToFar");
        else if (result != EmResult.EM_WORSHIP_RESULT_LACK_RESOURCE && Enum.IsDefined(result))
            ShowTipText($"{result}");
        if (result == EmResult.EM_WORSHIP_RESULT_TARGET_NOT_FOUND)
            HideSelf();
    }

    /// <summary>
    /// May run after the player has closed the window, so it takes the awards from its argument and
    /// not from the window's fields.
    /// </summary>
    private void WorshipEffectCallBack(List<PackDataViewBaseItem> awards)
    {
        _animationEnd = true;
        TaskAwardPanel.Show(awards, TaskAwardPanel.AwardType.Worship);
    }
}

/// <summary>The server's answers to worship requests.</summary>
public sealed class Honours : RoleFeature
{
    public Listeners<EmResult> Answered { get; } = new();

    /// <summary>
    /// The cast accepts any number, so listeners can receive a value that EmResult doesn't define.
    /// </summary>
    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_OFFICER_WORSHIP,
        message => Answered.Raise((EmResult)message.Int()));
}
