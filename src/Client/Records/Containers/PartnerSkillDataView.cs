using Orrin.Data.Protocol;

namespace Orrin.Client.Records;

/// <summary>The partners' skills.</summary>
public sealed class PartnerSkillDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_PARTNER_SKILL);
