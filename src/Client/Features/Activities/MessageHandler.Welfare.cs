/*
 * Looks up a welfare activity by id; callers must handle null.
 */
using Orrin.Client.Features.Activities;

namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    public static WelfareInfo? GetWelfareInfoByID(int id) => Unbuilt.Here<WelfareInfo?>(null);
}
