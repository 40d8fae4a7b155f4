namespace Kiv.Tables.Config;

/// <summary>The order in which waiting popups open. It is the order of the rows.</summary>
public sealed class ConfigPopupFlowRuleTable()
    : ListTable<ConfigPopupFlowRuleTable, ConfigPopupFlowRuleTable.ConfigPopupFlowRuleData>("ConfigPopupFlowRule", "vk_config_popup_flow_rule.json")
{
    public sealed class ConfigPopupFlowRuleData
    {
        /// <summary>The name of a stage, such as "kLobby".</summary>
        public string StageEnum { get; init; } = "";
        /// <summary>The name of a popup in that stage.</summary>
        public string UISlotType { get; init; } = "";
    }
}
