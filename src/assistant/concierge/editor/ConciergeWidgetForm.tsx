/*
 * Creates or edits one concierge widget in a tabbed form with a preview beside it. Without a
 * widget, a submit posts the whole form and moves on to the new widget's edit address. With one, a
 * submit first reads the widget again, merges the user's edits into that copy and puts only the
 * differences, so that colleagues' work survives. The enabled switch is the exception: for a saved
 * widget it sends its own request and then brings the form into line. The active tab belongs to
 * the caller.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { CreateBar } from "@/kernel/form/CreateBar";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { PreviewButton } from "@/kernel/site-widgets/PreviewButton";
import { withThemeChanges } from "@/kernel/site-widgets/theme-changes";
import { useForm } from "@/kit/form/useForm";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { FormTabs } from "@/kit/tabs/FormTabs";
import { ConciergeWidget, widgetsApiPath } from "../../concierge-widgets";
import { useConciergePlace } from "../useConciergePlace";
import { ConciergeAppearanceTab } from "./ConciergeAppearanceTab";
import { ConciergeBasicsTab } from "./ConciergeBasicsTab";
import { ConciergeInstallTab } from "./ConciergeInstallTab";
import { ConciergePreviewPanel } from "./ConciergePreviewPanel";
import { ConciergeVoiceTab } from "./ConciergeVoiceTab";
import { conciergeEditsToPayload, conciergeFormToPayload, conciergeWidgetToForm } from "./widget-form";
import { newWidgetForm, validateConciergeWidget } from "./widget-form";
import type { ConciergeWidgetFormValues } from "./widget-form";

/**
 * The routes check the tab in the address against this list, and EditorTab is derived from it. A
 * new tab needs an entry here and another in `tabs` below.
 */
export const EDITOR_TABS = ["basics", "voice", "appearance", "install"] as const;
export type EditorTab = (typeof EDITOR_TABS)[number];

interface Props {
  /** Without it the form creates one. */
  widget?: ConciergeWidget;
  activeTab: EditorTab;
  onTabChange: (tab: EditorTab) => void;
}

export function ConciergeWidgetForm({ widget, activeTab, onTabChange }: Props) {
  const { t } = useTranslation("concierge");
  const { scope, addressOf } = useConciergePlace();
  const goOn = useGoOn();
  const [isPreviewOpen, setPreviewOpen] = useState(false);
  const path = widgetsApiPath(scope);

  // Uses the same mapping as the form's initial values, so a fresh copy can be compared with them
  // field by field.
  const readNow = async (id: string) =>
    conciergeWidgetToForm(readAnswer(ConciergeWidget, await apiClient.get(`${path}/${id}`)), t);

  /** Without the lists to which several people add: those are merged. */
  async function textsNow(id: string) {
    // The underscored names exist to be left out of the rest object. Sites, suggestions and topics
    // go, because conciergeEditsToPayload merges them at save time; the other fields go to the
    // form as its `now`.
    const { primaryOrigin: _, additionalOrigins: _sites, suggestedMessages: _asked, ...now } = await readNow(id);
    const { knowledgeItems: _topics, ...texts } = now;
    return texts;
  }

  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", ConciergeWidgetFormValues>, attempt) {
      // A new widget has no earlier copy to merge with, so the full payload is sent.
      if (!widget)
        return readAnswer(ConciergeWidget, await apiClient.post(path, conciergeFormToPayload(values), attempt));
      const own = `${path}/${widget.id}`;
      // `saved` is the form's baseline, and the stored widget may have moved on since. The fresh
      // read has to come before the put: it supplies the lists to merge into, and a contested
      // topic throws here, before anything is written.
      const changes = conciergeEditsToPayload(await readNow(widget.id), saved, values);
      // Theme changes are worked out separately, and only if the merge found the theme changed.
      // The result stands after the spread in the body below, so it replaces the theme_config that
      // `changes` carries.
      const theme_config = changes.theme_config && (await withThemeChanges(own, saved.themeConfig, values.themeConfig));
      return readAnswer(ConciergeWidget, await apiClient.put(own, { ...changes, theme_config }, attempt));
    },
    refreshes: { path },
    success: widget ? t("toast.changesSaved") : t("toast.widgetCreated"),
    failure: t("errors.saveFailed"),
    // A saved widget stays where it is; a new one needs the id from the answer to build its edit
    // address.
    onSuccess: ({ id }) => widget ?? goOn(addressOf(`widgets/${id}/edit`)),
  });

  const tabs: { value: EditorTab; label: string; content: ReactNode }[] = [
    { value: "basics", label: t("tabBasics"), content: <ConciergeBasicsTab isSaved={!!widget} /> },
    { value: "voice", label: t("tabVoice"), content: <ConciergeVoiceTab widget={widget} /> },
    { value: "appearance", label: t("tabAppearance"), content: <ConciergeAppearanceTab /> },
    { value: "install", label: t("tabInstall"), content: <ConciergeInstallTab widget={widget} /> },
  ];

  // The draft is kept under the widget's own path, or under "new" before it has an id, so drafts
  // of different widgets don't mix. The preview needs a saved widget because it loads by path;
  // until there is one, its button carries a hint to save first.
  return (
    <>
      <Form
        initialValues={widget ? conciergeWidgetToForm(widget, t) : newWidgetForm(scope, t)}
        draftPlace={`${path}/${widget?.id ?? "new"}`}
        validate={(values) => validateConciergeWidget(values, t)}
        now={widget && (() => textsNow(widget.id))}
        onSubmit={(values, { saved }) => save({ values, saved })}
      >
        {({ values }) => (
          <DashboardSectionShell
            width="focused"
            back={{ to: addressOf("widgets"), label: t("backToWidgetList") }}
            title={widget ? values.name.trim() || t("conciergeWidget") : t("newConciergeWidget")}
            badge={<EnabledSwitch widget={widget} />}
            actions={
              <PreviewButton hint={widget ? undefined : t("saveFirstToPreview")} onClick={() => setPreviewOpen(true)}>
                {t("openPreview")}
              </PreviewButton>
            }
          >
            <FormTabs label={t("conciergeWidget")} tabs={tabs} active={activeTab} onChange={onTabChange} />
            {widget ? (
              <SaveBar routerWillLeave={({ pathname }) => pathname.includes(`/concierge/widgets/${widget.id}/edit`)} />
            ) : (
              <CreateBar>{t("createWidget")}</CreateBar>
            )}
          </DashboardSectionShell>
        )}
      </Form>
      {widget && isPreviewOpen && (
        <ConciergePreviewPanel widgetPath={`${path}/${widget.id}`} onClose={() => setPreviewOpen(false)} />
      )}
    </>
  );
}

/** Switches a saved widget at once, and leaves the form's other edits unsaved. */
function EnabledSwitch({ widget }: { widget?: ConciergeWidget }) {
  const { t } = useTranslation("concierge");
  const path = widgetsApiPath(useConciergePlace().scope);
  const form = useForm<ConciergeWidgetFormValues>();
  const toggle = useWrite({
    // Sends `enabled` alone, so unsaved edits elsewhere in the form stay out of the request. It
    // runs only with a widget, as onChange below checks.
    write: (enabled: boolean, attempt) => apiClient.put(`${path}/${widget?.id}`, { enabled }, attempt),
    refreshes: { path },
    success: (_, enabled) => (enabled ? t("toast.widgetEnabled") : t("toast.widgetDisabled")),
    failure: t("errors.updateStatusFailed"),
    // A form without edits follows the saved widget by itself.
    onSuccess: (_, enabled) => form.isDirty && form.set("enabled", enabled),
  });
  // While a request is pending the switch shows the requested state. The ?? matters: a pending
  // false, from switching off, must win over a form value of true.
  const isOn = toggle.pendingInput ?? form.values.enabled;
  // Without a saved widget there is nothing to switch on the server, so the choice goes into the
  // form and travels with the create request.
  return (
    <SwitchField
      label={isOn ? t("widgetEnabled") : t("widgetDisabled")}
      checked={isOn}
      disabled={toggle.isPending}
      data-confirms={widget && true}
      onChange={(_, enabled) => (widget ? toggle.start(enabled) : form.set("enabled", enabled))}
    />
  );
}
