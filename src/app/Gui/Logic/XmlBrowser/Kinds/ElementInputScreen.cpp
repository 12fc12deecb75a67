#include <pugixml.hpp>
#include <algorithm>
#include "CommonAPI.h"
#include "ElementKinds.h"
#include "Elements.h"
#include "Manager/XMLBrowserManager.h"
#include "ObjectReader.h"
#include "URIProcesser.h"
#include "screenscriptui.h"
#include "trace.h"

static INPUT_FIELD_TYPE ReadType(const pugi::xml_node& node, INPUT_FIELD_TYPE fallback)
{
    return NS_XB::ReadWord<INPUT_FIELD_TYPE>(node, "type",
                                             {{"IP", INPUT_IP},
                                              {"number", INPUT_NUMBER},
                                              {"timeUS", INPUT_TIME_US},
                                              {"timeInt", INPUT_TIME_INT},
                                              {"dateUS", INPUT_DATE_US},
                                              {"dateInt", INPUT_DATE_INT},
                                              {"empty", INPUT_EMPTY},
                                              {"string", INPUT_STRING}},
                                             fallback);
}

static InputField ReadField(const pugi::xml_node& node, const InputAttr& attr)
{
    InputField field;
    field.type = attr.type;
    field.password = attr.password;
    field.prompt = NS_XB::ReadDisplayText(node.child("Prompt"));
    field.parameter = NS_XB::ReadChild(node, "Parameter");
    field.selection = NS_XB::ReadChild(node, "Selection");
    field.defaultText = node.child("Default").text().get();
    return field;
}

static void AddField(const InputField& field, ItemList<InputField>& fields)
{
    constexpr int kMaxFields = 100;             // more would hardly fit into the submitted URL
    if (!field.parameter.empty() && fields.size() < kMaxFields)
        fields.Add(field);
}

static void ReadFields(const pugi::xml_node& object, XBInputData& form)
{
    if (!object.child("InputField"))
        AddField(ReadField(object, form.attr), form.fields);
    for (const pugi::xml_node& node : object.children("InputField")) {
        InputField field = ReadField(node, form.attr);
        field.type = ReadType(node, form.attr.type);
        field.password = NS_XB::ReadSwitch(node, "password", form.attr.password);
        field.editable = NS_XB::ReadSwitch(node, "editable", true);
        AddField(field, form.fields);
    }
}

static std::unique_ptr<XBData> Parse(const pugi::xml_node& object, XML_PARSE_ERROR&)
{
    auto form = std::make_unique<XBInputData>();
    InputAttr& attr = form->attr;
    NS_XB::ReadAttr(object, attr);
    attr.defaultIndex = NS_XB::ReadDefaultIndex(object);
    attr.type = ReadType(object, INPUT_STRING);
    attr.password = NS_XB::ReadSwitch(object, "Password", false);
    attr.inputLanguage = NS_XB::ReadWord<int>(
        object, "inputLanguage", {{"French", 1}, {"German", 2}, {"Italian", 3}, {"Spanish", 4}, {"English", 0}}, 0);
    attr.displayMode = NS_XB::ReadWord<INPUT_DISPLAY_MODE>(
        object, "displayMode", {{"condensed", INPUT_DISPLAY_CONDENSED}, {"normal", INPUT_DISPLAY_NORMAL}},
        INPUT_DISPLAY_NORMAL);
    attr.url = NS_XB::ReadChild(object, "URL");
    ReadFields(object, *form);

    int firstFilled = 0;
    for (const InputField& field : form->fields) {
        if (field.type != INPUT_EMPTY)
            break;
        ++firstFilled;
    }
    if (attr.url.empty() || firstFilled == form->fields.size())
        return nullptr;
    if (attr.defaultIndex >= form->fields.size())
        attr.defaultIndex = firstFilled;
    NS_XB::ReadSoftkeys(object, form->softkeys);
    return form;
}

const ElementKind kInputScreenKind{XML_INPUT_SCREEN, "InputScreen", Parse, newElement<CElementInputScreen>};

bool CElementInputScreen::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    if (action == XB_ACTION_OK)
        return Submit(data.As<XBPageData>());
    return CElementHaveUIBase::OnAction(action, data, reserved, refresh);
}

bool CElementInputScreen::HasInput() const
{
    const XBPageData& entered = GetView().entered;
    return entered != m_submitted && std::any_of(entered.begin(), entered.end(), [this](const auto& entry) {
        return entry.second != GetXData().fields.At(entry.first)->defaultText;
    });
}

bool CElementInputScreen::Submit(const XBPageData* values)
{
    constexpr size_t kLongestUrl = 1024;        // longer ones are refused
    if (!values)
        return false;
    m_submitted = *values;
    std::string url = GetXData().attr.url;
    char separator = url.find('?') == std::string::npos ? '?' : '&';
    for (const auto& [index, value] : *values) {
        url += separator + GetParamByIndex(index) + "=" + CommonAPI_EscapeUrl(value);
        separator = '&';
    }
    const std::string selection = GetSelectionByFocus(GetView().item);
    if (!selection.empty())
        url += separator + ("selection=" + CommonAPI_EscapeUrl(selection));
    app_log(MODULE_XML_BROWSER, 6, "CElementInputScreen::Submit(%s)\n", url.substr(0, url.find('?')).c_str());
    if (url.size() > kLongestUrl)
        Browser().ShowMessageBox(XB_TIP_INVALID_URI, 3000);
    else
        Browser().URIs().ProcessURI(url);
    return true;
}

std::string CElementInputScreen::GetParamByIndex(int index) const
{
    const InputField* field = GetXData().fields.At(index);
    return field ? field->parameter : "";
}

std::string CElementInputScreen::GetSelectionByFocus(int index) const
{
    const InputField* field = GetXData().fields.At(index);
    return field ? field->selection : "";
}

INPUT_FIELD_TYPE CElementInputScreen::GetCurrentType(int index) const
{
    const InputField* field = GetXData().fields.At(index);
    return field ? field->type : INPUT_EMPTY;
}
