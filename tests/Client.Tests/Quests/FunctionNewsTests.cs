/*
 * Checks the order in which newly opened functions and skills are announced from the role's
 * FuncOpenQueue. The tests fill the queue, open FuncActivityPanel or let the role become ready,
 * and then read off what is left in the queue: an entry that is gone has been taken for display.
 */
using System.Linq;
using Orrin.Client.Quests;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Quests;

public sealed class FunctionNewsTests : RoleFixture
{
    [Fact]
    public void WhatOpensBeforeADoorIsToldBehindIt()
    {
        Role.Get<Functions>().FuncOpenQueue.Enqueue(new() { spName = "Leaping" });
        ReplaceRole();
        MakeRoleReady();
        Assert.True(UIManager.HasPanel<FuncActivityPanel>());
    }

    [Fact]
    public void FunctionsThatOpenTogetherShareOneBanner()
    {
        var queue = Role.Get<Functions>().FuncOpenQueue;
        queue.Clear();
        foreach (var function in TemplateManager.GetTemplateData<FuncActivityData>()!.GetAll().Take(3))
            queue.Enqueue(new() { fat = function });
        queue.Enqueue(new() { spName = "Leaping" });
        UIManager.CreatePanel<FuncActivityPanel>();
        Wait(2);
        // The three table entries share one banner and leave the queue together, while the entry
        // with only a spName remains for a banner of its own.
        Assert.Equal("Leaping", Assert.Single(queue).spName);
    }

    /// <summary>He can use it in his next fight.</summary>
    [Fact]
    public void ASkillIsToldBeforeAllElse()
    {
        var queue = Role.Get<Functions>().FuncOpenQueue;
        queue.Clear();
        queue.Enqueue(new() { spName = "Leaping" });
        queue.Enqueue(new() { skill = TemplateManager.GetTemplateData<SkillBaseData>()!.GetAll().First().skills[0] });
        bool isTold = false;
        Role.fightState = 1;
        Interruptions.Ask(Speech.Moment, () => isTold = true, static () => { });
        UIManager.CreatePanel<FuncActivityPanel>();
        Wait(1);
        Role.fightState = 0;
        Wait(3);
        // The skill was queued second, yet it is the one that is gone. The pending moment has not
        // been told either, so the skill went ahead of both.
        Assert.Equal("Leaping", Assert.Single(queue).spName);
        Assert.False(isTold);
    }
}
