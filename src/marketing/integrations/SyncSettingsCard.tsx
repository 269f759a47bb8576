/*
 * Edits how one connected marketing tool syncs: its switches and, where the provider has
 * audiences, the audience in use. Every change is saved on its own as soon as it is made, with
 * just the changed setting in the payload. The shown values come from the connection passed in,
 * while the audiences have their own query and a button that fetches them anew.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { labelled } from "@/kit/values/labelled";
import {
  audiencesQuery,
  useUpdateMarketingConnection,
  type ConnectionRef,
  type MarketingConnection,
  type MarketingProvider,
} from "./marketing-connections";

/** Each setting with the key of its text. */
const SWITCHES = [
  ["syncBuyers", "syncBuyers"],
  ["syncOptins", "syncOptins"],
  ["syncEcommerce", "syncEcommerce"],
  ["sendViaMarketingPlatform", "sendViaPlatform"],
  ["hideNewsletterForm", "hideNewsletterForm"],
] as const;

interface Props {
  brandId: string;
  provider: MarketingProvider;
  connection: MarketingConnection;
}

export function SyncSettingsCard({ brandId, provider: { displayName, capabilities }, connection }: Props) {
  const { t } = useTranslation("marketingPlatform", { keyPrefix: "manage" });
  // Built from the brand and the connection, since the settings write and the audience query both
  // need the two ids.
  const ref = { brandId, connectionId: connection.id };
  const update = useUpdateMarketingConnection(ref, t("saveFailed"));
  // In each SWITCHES pair the first name is read from the connection and sent in the write, and
  // the second finds the texts: sendViaMarketingPlatform uses "sendViaPlatform" and
  // "sendViaPlatformHint". The ecommerce switch is left out for providers without that capability.
  return (
    <Card
      title={t("title")}
      subtitle={displayName}
      aria-label={labelled(t("title"), displayName)}
      data-walkthrough="marketing-platform-manage"
    >
      <div className="tw:grid tw:grid-cols-1 tw:gap-x-8 tw:gap-y-4 tw:lg:grid-cols-2">
        {capabilities.audiences && <AudienceSelect {...ref} audienceId={connection.audienceId} />}
        <div className="tw:flex tw:flex-col tw:gap-3">
          {SWITCHES.filter(([name]) => name !== "syncEcommerce" || capabilities.ecommerce).map(([name, text]) => (
            <SwitchField
              key={name}
              data-confirms
              label={t(text)}
              description={t(`${text}Hint`)}
              checked={connection[name]}
              onChange={(_, isOn) => update.start({ [name]: isOn })}
            />
          ))}
        </div>
      </div>
    </Card>
  );
}

function AudienceSelect({ audienceId, ...ref }: ConnectionRef & { audienceId: string }) {
  const { t } = useTranslation("marketingPlatform", { keyPrefix: "manage" });
  const format = useFormat();
  const id = useId();
  const client = useQueryClient();
  const query = audiencesQuery(ref);
  const audiences = useQuery(query);
  // Separate from the card's write so that a failed save speaks of the audience.
  const update = useUpdateMarketingConnection(ref, t("audienceSaveFailed"));
  // Asks for the list with the refresh argument set, and staleTime 0 keeps a cached answer from
  // being used instead. The result is stored under the key that the select reads, so the options
  // change at once. If the fetch fails, nothing is stored and the earlier list stays.
  const refresh = useWrite({
    write: async () =>
      client.setQueryData(query.queryKey, await client.fetchQuery({ ...audiencesQuery(ref, true), staleTime: 0 })),
    failure: t("audiencesError"),
  });
  // Only a null count drops the number, so an audience with 0 members still shows its 0. The
  // values go through "replace" because i18next treats a top-level count as the number that
  // selects a plural form, and this one is already formatted text.
  const options = (audiences.data ?? []).map(({ id: value, name, memberCount: count }) => ({
    value,
    label: count === null ? name : t("audienceOptionWithCount", { replace: { name, count: format.number(count) } }),
  }));
  // Undefined while the list loads, and also when the saved audience isn't in it.
  const current = options.find(({ value }) => value === audienceId);
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <FormControl
        label={t("audienceLabel")}
        htmlFor={id}
        hint={t(audiences.data?.length === 0 ? "noAudiences" : "audienceHint")}
        error={audiences.isError && t("audiencesError")}
      >
        <Select
          id={id}
          isLoading={audiences.isPending}
          placeholder={t("audiencePlaceholder")}
          options={options}
          value={current ?? (audienceId ? { value: audienceId, label: t("audienceCurrentFallback") } : null)}
          onChange={(option) => option && option !== current && update.start({ audienceId: option.value })}
        />
      </FormControl>
      <Button variant="tertiary" size="xs" fitContent disabled={refresh.isPending} onClick={() => refresh.start()}>
        {t(refresh.isPending ? "refreshing" : "refresh")}
      </Button>
    </div>
  );
}
