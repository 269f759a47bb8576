/*
 * Lets the user write a campaign's message or start from a saved template. Choosing a template
 * puts its id and its body into the form together and offers an undo below the picker. The message
 * field then edits that text, and the preview follows it with the chosen event's name.
 */
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { useReadyText } from "@/kernel/form/useReadyText";
import { SearchSelect, type OptionSource, type SearchOption } from "@/kernel/pickers/SearchSelect";
import { Field } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { LONGEST_MESSAGE } from "../workflows/flow-describe";
import { MessagePreview } from "../workflows/MessagePreview";
import { MessageTemplateField } from "../workflows/MessageTemplateField";
import type { SocialCampaignFormValues } from "./campaign-form";
import { MESSAGE_VARIABLES, templatesQuery, type DmTemplate } from "./dm-template";

/**
 * Carries the whole template, so choosing an option gives its body without another request.
 */
type TemplateOption = SearchOption & { template: DmTemplate };

/**
 * The extra "options" in the key keeps these results apart from the template list's own entries,
 * which have another shape.
 */
const templateSource = (brandId: string): OptionSource<TemplateOption> => ({
  key: [...templatesQuery(brandId).key, "options"],
  async search(search, { page }) {
    const request = { page, pageSize: 25, search };
    const { rows, hasMore } = await templatesQuery(brandId).fetchPage(request, new AbortController().signal);
    // Filtered after the page arrives, so 25 rows with 5 inactive ones give 20 options, and
    // `hasMore` still speaks of the server's pages.
    const usable = rows.filter(({ isActive }) => isActive);
    return {
      options: usable.map((template) => ({ value: String(template.id), label: template.name, template })),
      hasMore,
    };
  },
});

/** What the fans get: a message of its own, or one that was saved, to be changed. */
export function CampaignMessageFields({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "create" });
  const { values } = useForm<SocialCampaignFormValues>();
  const { put, undo } = useReadyText<Pick<SocialCampaignFormValues, "templateId" | "message">>();
  // An unset event is an empty string, which `Number` turns into 0 and this line into null.
  const eventId = Number(values.eventId) || null;
  const event = useEvent(eventId).data;
  return (
    <>
      <Field<string> name="templateId" label={t("template")} hint={t("templateHint")}>
        {({ id, value, set }) => (
          <>
            <SearchSelect<TemplateOption>
              id={id}
              isClearable
              source={templateSource(brandId)}
              value={value}
              onChange={(templateId: string, option?: TemplateOption) =>
                option ? put({ templateId, message: option.template.body }) : set(templateId)
              }
            />
            {undo}
          </>
        )}
      </Field>
      <MessageTemplateField
        name="message"
        label={t("message")}
        required
        variables={MESSAGE_VARIABLES}
        check={(text) => text.length > LONGEST_MESSAGE && t("problems.tooLong", { count: LONGEST_MESSAGE })}
      />
      {values.message.trim() && (
        <MessagePreview message={values.message} eventName={event?.displayName ?? null} eventId={eventId} />
      )}
    </>
  );
}
