/*
 * Tells the player how many items were moved from the temporary bag: argument 0 must be the pickup
 * sub-message and argument 1 the success result, otherwise nothing is shown; argument 2 is the
 * number in the text.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Things went from the temporary bag into the bag.</summary>
    public void OnTempPackageServerMsgReceive(int nid, ValueList args, object? context)
    {
        if (args.GetInt32(0) != (int)MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX
            || args.GetInt32(1) != (int)MessageDefine.EmToolBoxResult.EM_TOOL_BOX_RESULT_SUCCEED)
            return;
        string moved = UtilTools.FormatWith(TextManager.GetUIString("TempKnapsackPanel_SuccessMoveTex"), args.GetInt32(2));
        SystemPrompt.ShowMsgBox(TextManager.GetUIString("TempKnapsackPanel_NoMoveTitleText"), moved, PromptType.Style.OK);
    }
}
