/*
 * Creates an embed or edits a saved one, in one form spread over five tabs. Without a widget all
 * values are posted and the user goes on to the install tab; with one, only the changes are put,
 * after theme and allowed sites have been joined with what the server holds now. Switching a saved
 * embed on or off goes past the form through its own toggle. The caller owns the active tab, while
 * the form's values are shared by all tabs.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, readSaved } from "@/kernel/api/record";
import { CreateBar } from "@/kernel/form/CreateBar";
import { Form } from "@/kernel/form/Form";
import { withEdits } from "@/kernel/form/form-values";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { PreviewButton } from "@/kernel/site-widgets/PreviewButton";
import { withThemeChanges } from "@/kernel/site-widgets/theme-changes";
import { useForm } from "@/kit/form/useForm";
import { SwitchField, type SwitchFieldProps } from "@/kit/inputs/SwitchField";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { FormTabs } from "@/kit/tabs/FormTabs";
import { eventEmbedsBuilderWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { EmbedWidget, embedWidgetsPath, useEmbedWidgetToggle } from "../embed-widgets";
import { useEmbedPlace } from "../useEmbedPlace";
import { embedFormToBody, embedWidgetToForm, newEmbedForm, validateEmbedWidget } from "./embed-form";
import type { EmbedWidgetFormValues } from "./embed-form";
import { EmbedAppearanceTab } from "./EmbedAppearanceTab";
import { EmbedBehaviorTab } from "./EmbedBehaviorTab";
import { EmbedInstallTab } from "./EmbedInstallTab";
import { EmbedPreviewPanel } from "./EmbedPreviewPanel";
import { EmbedSecurityTab } from "./EmbedSecurityTab";
import { EmbedSetupTab } from "./EmbedSetupTab";

const { anchors } = eventEmbedsBuilderWalkthrough;

/**
 * EmbedTab is derived from this list, so a new tab starts here and also needs its entry in the
 * form's tabs.
 */
export const EMBED_TABS = ["setup", "appearance", "behavior", "security", "install"] as const;
export type EmbedTab = (typeof EMBED_TABS)[number];

interface Props {
  /** Without it the form creates one. */
  widget?: EmbedWidget;
  activeTab: EmbedTab;
  onTabChange: (tab: EmbedTab) => void;
}

export function EmbedWidgetForm({ widget, activeTab, onTabChange }: Props) {
  const { t } = useTranslation("eventEmbeds");
  const { brandId, event, base } = useEmbedPlace();
  const goOn = useGoOn();
  const [isPreviewOpen, setPreviewOpen] = useState(false);
  // Both switches, in the header and in the security tab, share this toggle, so a press on one
  // shows on the other at once.
  const toggle = useEmbedWidgetToggle(brandId);
  const path = embedWidgetsPath(brandId);

  const save = useWrite({
    // Partial because a saved embed sends only what changed, whereas a new one sends everything.
    async write(values: Partial<EmbedWidgetFormValues>, attempt) {
      const body = embedFormToBody(values);
      const answer = widget
        ? apiClient.put(`${path}/${widget.id}`, body, attempt)
        : apiClient.post(path, body, attempt);
      // The answer is read against the widget it changes when there is one, and stands alone for a
      // new embed.
      return widget ? readSaved(EmbedWidget, await answer, widget) : readAnswer(EmbedWidget, await answer);
    },
    refreshes: { path },
    success: widget ? t("toasts.saved") : t("toasts.created"),
    failure: t("toasts.notSaved"),
    // A saved embed leaves the user where they are. Only a created one goes on, to the install
    // tab, where its snippets are now there to copy.
    onSuccess: ({ id }) => widget ?? goOn(`${base}/${id}/edit/install`),
  });

  // A function rather than an element, so each place can give the switch its own label or
  // description.
  const statusSwitch = (look: SwitchLook) => <StatusSwitch {...look} widget={widget} toggle={toggle} />;
  const tabs = [
    { value: "setup", label: t("builder.tabSetup"), content: <EmbedSetupTab /> },
    { value: "appearance", label: t("builder.tabAppearance"), content: <EmbedAppearanceTab /> },
    { value: "behavior", label: t("builder.tabBehavior"), content: <EmbedBehaviorTab /> },
    {
      value: "security",
      label: t("builder.tabSecurity"),
      content: <EmbedSecurityTab widget={widget} statusSwitch={statusSwitch} />,
    },
    { value: "install", label: t("builder.tabInstall"), content: <EmbedInstallTab widget={widget} /> },
  ] as const;

  // The draft is kept under the embed's own path, or under "new" while it has no id, so drafts of
  // different embeds don't mix.
  return (
    <>
      <Form
        initialValues={widget ? embedWidgetToForm(widget) : newEmbedForm(event?.id)}
        draftPlace={`${path}/${widget?.id ?? "new"}`}
        validate={(values) => validateEmbedWidget(values, t)}
        now={widget && (() => settingsNow(`${path}/${widget.id}`))}
        onSubmit={async (values, { changes, saved }) => {
          // Nobody else can have changed an embed that doesn't exist yet, so there is nothing to
          // join.
          if (!widget) return save(values);
          const own = `${path}/${widget.id}`;
          // A colleague's change to anything else stays, such as that the embed was switched off.
          const themeConfig =
            changes.themeConfig && (await withThemeChanges(own, saved.themeConfig, changes.themeConfig));
          // An untouched list stays undefined and costs no request. An empty array is truthy, so
          // removing every site also passes through here.
          const allowedOrigins = changes.allowedOrigins && (await withTheirSites(own, saved, values));
          // The joined values come after the spread, so they replace the plain ones among the
          // changes.
          return save({ ...changes, themeConfig, allowedOrigins });
        }}
      >
        {({ values }) => (
          <DashboardSectionShell
            width="focused"
            back={{ to: base, label: t("builder.backToList") }}
            title={widget ? values.name.trim() || t("builder.embed") : t("builder.newEmbed")}
            badge={statusSwitch({ "aria-label": t("builder.enableToggleLabel") })}
            actions={
              <PreviewButton
                hint={widget ? undefined : t("builder.saveFirstToPreview")}
                walkthroughId={anchors.preview}
                onClick={() => setPreviewOpen(true)}
              >
                {t("builder.openPreview")}
              </PreviewButton>
            }
          >
            <FormTabs
              label={t("builder.embed")}
              tabs={[...tabs]}
              active={activeTab}
              onChange={onTabChange}
              walkthroughId={anchors.tabs}
            />
            {widget ? (
              <SaveBar
                walkthroughId={anchors.save}
                routerWillLeave={({ pathname }) => pathname.startsWith(`${base}/${widget.id}/edit`)}
              />
            ) : (
              <CreateBar data-walkthrough={anchors.save}>{t("builder.createEmbed")}</CreateBar>
            )}
          </DashboardSectionShell>
        )}
      </Form>
      {widget && isPreviewOpen && (
        <EmbedPreviewPanel widgetPath={`${path}/${widget.id}`} onClose={() => setPreviewOpen(false)} />
      )}
    </>
  );
}

/** Without the allowed sites, to which several people add. */
async function settingsNow(widgetPath: string) {
  // Goes through the same conversion as the form's initial values, so that the two can be compared
  // field by field.
  const { allowedOrigins: _, ...now } = embedWidgetToForm(readAnswer(EmbedWidget, await apiClient.get(widgetPath)));
  return now;
}

type Sites = Pick<EmbedWidgetFormValues, "allowedOrigins">;

/** The user's changes to the allowed sites, beside those that colleagues have added meanwhile. */
async function withTheirSites(widgetPath: string, saved: Sites, own: Sites): Promise<string[]> {
  // Asked for anew at the time of saving, since the list that the form began with may be old by
  // then. withEdits gets all three lists: the server's present one, the one the form began with,
  // and the user's.
  const now = readAnswer(EmbedWidget, await apiClient.get(widgetPath));
  // No site at all means any, and so leaves nothing to join.
  return now.allowedOrigins.length ? withEdits<Sites>(now, saved, own).allowedOrigins : own.allowedOrigins;
}

/**
 * What each place may set on the switch. Its state and what a press does stay with StatusSwitch.
 */
type SwitchLook = Pick<SwitchFieldProps, "aria-label" | "description" | "className">;

interface StatusSwitchProps extends SwitchLook {
  widget?: EmbedWidget;
  toggle: ReturnType<typeof useEmbedWidgetToggle>;
}

/** Switches a saved embed at once, and leaves the form's edits unsaved. */
function StatusSwitch({ widget, toggle, ...look }: StatusSwitchProps) {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "builder" });
  const form = useForm<EmbedWidgetFormValues>();
  // The requested state comes first, then the stored one, and the form's value only for an embed
  // not yet created. No id is compared, since this toggle serves a single embed.
  const isOn = toggle.pendingInput?.enabled ?? (widget ?? form.values).enabled;
  // For a new embed a press only sets the form's value, which is sent when the embed is created.
  // The look is spread last, so what the caller passes takes precedence.
  return (
    <SwitchField
      label={isOn ? t("statusOn") : t("statusOff")}
      checked={isOn}
      disabled={toggle.isPending}
      data-confirms={widget && true}
      onChange={(_, enabled) =>
        widget ? toggle.start({ widgetId: widget.id, enabled }) : form.set("enabled", enabled)
      }
      {...look}
    />
  );
}
