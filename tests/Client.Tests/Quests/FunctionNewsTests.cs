using System.Linq;
using Orrin.Client.Quests;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Quests;

public sealed class FunctionNewsTests : ServedRole
{
    [Fact]
    public void WhatOpensBeforeADoorIsToldBehindIt()
    {
        Role.Get<Functions>().FuncOpenQueue.Enqueue(new() { spName = "Leaping" });
        RenewRole();
        BecomeReady();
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
        Assert.Equal("Leaping", Assert.Single(queue).spName);
    }
}
