/*
 * Takes the NPC object to be added or removed.
 */
using Orrin.Client.Objects;

namespace Orrin.Client.Quests;

public partial class CNpcTalkControl
{
    public void AddNpcToDic(CNpcObject npc) => Unbuilt.Here();

    public void DelNpcFromDic(CNpcObject npc) => Unbuilt.Here();
}
