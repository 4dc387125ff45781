/*
 * Declares the temporary package's window, with only what PanelLogic provides.
 */
namespace Orrin.Client.Features.Character;

public sealed class TempPackagePanel : PanelLogic;
