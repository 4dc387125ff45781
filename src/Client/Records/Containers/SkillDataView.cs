using Orrin.Data.Protocol;

namespace Orrin.Client.Records;

/// <summary>The skills that the player has learned.</summary>
public sealed class SkillDataView() : DataViewListener(DataViewRecordNameDefine.SKILLVIEWID);
