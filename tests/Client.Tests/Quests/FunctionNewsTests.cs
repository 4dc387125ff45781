using Orrin.Client.Quests;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;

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
}
