using Orrin.Client.Ui;

namespace Orrin.Client.Login;

/// <summary>The account's roles.</summary>
public sealed partial class ChooseRolePanel : PanelLogic;

/// <summary>Makes a new role.</summary>
public sealed partial class CreateRolePanel : PanelLogic;
