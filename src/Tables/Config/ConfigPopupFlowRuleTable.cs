namespace Kiv.Tables.Config;

/// <summary>The order in which waiting popups open. It is the order of the rows.</summary>
public sealed class ConfigPopupFlowRuleTable()
    : ListTable<ConfigPopupFlowRuleTable, ConfigPopupFlowRuleTable.ConfigPopupFlowRuleData>("ConfigPopupFlowRule", "vk_config_popup_flow_rule.json")
{
    public sealed class ConfigPopupFlowRuleData
    {
        [ValueOf("StageEnum")] public string StageEnum { get; init; } = "";
        /// <summary>A popup in that stage.</summary>
        [ValueOf("UISlotType")] public string UISlotType { get; init; } = "";
    }
}
