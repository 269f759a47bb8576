/*
 * Edits the support addresses of an event, or shows the brand's where the event uses those. The
 * record is loaded into a form, whose `useBrandContacts` value decides between read-only brand
 * contacts and two editable fields. On saving, the record is fetched once more, the edits are laid
 * over it, and the result is sent as a body that holds just the two addresses. The choice of the
 * brand's contacts travels as null in both.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { flag, record, text, type Infer } from "@/kernel/api/record";
import { eventBrandQuery } from "@/kernel/brands/brand-service";
import { recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form } from "@/kernel/form/Form";
import { layOver } from "@/kernel/form/form-values";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";
import { Clipboard } from "@/kit/actions/Clipboard";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { isValidEmail } from "@/kit/values/email-address";
import { useIsVlDomain } from "../../form/form-config";
import { SettingsCard } from "../cards/SettingsCard";

const EventSupportInfo = record({ useBrandContacts: flag, internalSupportEmail: text, externalSupportEmail: text });
type EventSupportInfo = Infer<typeof EventSupportInfo>;

/**
 * Both views and the request body are built from this list, so its order is the order on the page.
 * `as const` keeps the names literal, which lets them index the records and translation keys with
 * their types checked.
 */
const CONTACTS = [
  { name: "externalSupportEmail", hint: "externalUseHelper", copy: "copyExternalSupportEmail", side: "external" },
  { name: "internalSupportEmail", hint: "internalUseHelper", copy: "copyInternalSupportEmail", side: "internal" },
] as const;

/** An event without addresses of its own has the brand's. */
const toBody = (values: EventSupportInfo) =>
  Object.fromEntries(CONTACTS.map(({ name }) => [name, values.useBrandContacts ? null : values[name]]));

/**
 * The warning appears only if the brand has neither address. With one of them, the other shows a
 * dash and gets no copy button.
 */
function BrandContacts({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "support" });
  return (
    <LoadState
      of={useQuery(eventBrandQuery(eventId))}
      isEmpty={(brand) => CONTACTS.every(({ name }) => !brand[name])}
      empty={<Callout iconName="warning">{t("noBrandContacts")}</Callout>}
    >
      {(brand) => (
        <section aria-label={t("brandContacts")}>
          <DefinitionList className="tw:grid-cols-1 tw:sm:grid-cols-2">
            {CONTACTS.map(({ name, copy }) => (
              <DefinitionItem key={name} label={t(name)}>
                <span className="tw:flex tw:items-center tw:gap-2">
                  {brand[name] || "—"}
                  {brand[name] && <Clipboard text={brand[name]} ariaLabel={t(copy)} />}
                </span>
              </DefinitionItem>
            ))}
          </DefinitionList>
        </section>
      )}
    </LoadState>
  );
}

function Contacts({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events");
  // Reading, saving and refreshing share this path, so a save refreshes the very record that the
  // form was filled from.
  const path = `events/${eventId}/support`;
  const query = recordQuery({ path, of: EventSupportInfo });
  const support = useQuery(query);
  // Adds the event's id to the form's values. It isn't sent back, as `toBody` picks out the
  // contact names alone.
  const valuesOf = (info: EventSupportInfo) => ({ id: eventId, ...info });
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", ReturnType<typeof valuesOf>>, attempt) {
      // `staleTime: 0` makes this go to the server rather than accept a cached record. The request
      // carries both addresses, so one built from the form alone would put an old address back
      // over a colleague's newer one. `saved` is the third side of the merge: what the form
      // started from.
      const now = valuesOf(await queryClient.fetchQuery({ ...query, staleTime: 0 }));
      return apiClient.put(path, toBody(layOver(now, saved, values)), attempt);
    },
    refreshes: { path },
    success: t("support.saved"),
  });

  // Rendered only for an event with addresses of its own, so `required` doesn't hold up one that
  // uses the brand's. Typed text is trimmed, as spaces often come along with a pasted address. The
  // copy button sits in a column of fixed width, which keeps the field from changing size when the
  // button comes or goes.
  const fields = (values: EventSupportInfo) =>
    CONTACTS.map(({ name, hint, copy, side }) => (
      <div key={name} id={`scroll-to-contact-${side}-support-email`} className="tw:flex tw:items-start tw:gap-2">
        <TextField
          name={name}
          type="email"
          className="tw:grow"
          label={t(`support.${name}`)}
          hint={t(`support.${hint}`)}
          clean={(typed) => typed.trim()}
          required
          check={(address) => !isValidEmail(address) && t("common:invalidEmail")}
        />
        <div className="tw:mt-8 tw:w-5 tw:shrink-0">
          {values[name] && <Clipboard text={values[name]} ariaLabel={t(`support.${copy}`)} />}
        </div>
      </div>
    ));

  return (
    <DashboardSectionShell title={t("support.title")} subtitle={t("support.subtitle")} width="focused">
      <LoadState of={support}>
        {(info) => (
          <Form initialValues={valuesOf(info)} onSubmit={(values, { saved }) => save({ values, saved })}>
            {({ values }) => (
              <>
                <SettingsCard title={t("support.cardTitle")} icon="support">
                  <ToggleField
                    name="useBrandContacts"
                    label={t("support.useBrandContacts")}
                    hint={t("support.useBrandContactsHint")}
                  />
                  {values.useBrandContacts ? <BrandContacts eventId={eventId} /> : fields(values)}
                </SettingsCard>
                <SaveBar saveLabel={t("common:save")} />
              </>
            )}
          </Form>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

export function ContactPage() {
  // The query lives in `Contacts`, so where permission is denied this page doesn't request the
  // addresses.
  const event = useOpenEvent();
  return useIsVlDomain() ? <PermissionDeniedPage /> : <Contacts eventId={event.id} />;
}
