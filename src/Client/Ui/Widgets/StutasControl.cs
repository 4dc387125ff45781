namespace Orrin.Client.Ui;

/// <summary>Keeps its node hidden, even if other code activates it.</summary>
public sealed class StutasControl : Component
{
    protected override void OnEnabled() => Node.Active = false;
}
