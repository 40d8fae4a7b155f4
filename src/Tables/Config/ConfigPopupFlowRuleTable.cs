namespace Kiv.Tables.Config;

/// <summary>The order in which waiting popups open: that of the rows.</summary>
public sealed class ConfigPopupFlowRuleTable()
    : ListTable<ConfigPopupFlowRuleTable, ConfigPopupFlowRuleTable.ConfigPopupFlowRuleData>("ConfigPopupFlowRule", "vk_config_popup_flow_rule.json")
{
    public sealed class ConfigPopupFlowRuleData
    {
        /// <summary>Name of a stage, such as "kLobby".</summary>
        public string StageEnum { get; init; } = "";
        /// <summary>Name of a popup slot of that stage.</summary>
        public string UISlotType { get; init; } = "";
    }
}
