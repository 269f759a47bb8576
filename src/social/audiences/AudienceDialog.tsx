import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { SearchSelect, type OptionSource, type SearchOption } from "@/kernel/pickers/SearchSelect";
import { Field } from "@/kit/form/Field";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { FormSection } from "@/kit/form/FormSection";
import { TextField } from "@/kit/form/TextField";
import { friendGroupsQuery, INFLUENCER_TIERS, useCurrentAnalysis } from "../friend-groups";
import { PostMultiSelect } from "../PostMultiSelect";
import { filterAccountsByCapabilities, useSocialAccounts, type SocialAccount } from "../social-accounts";
import { SocialAccountSelector } from "../SocialAccountSelector";
import {
  audienceDefinitionBody,
  audiencesPath,
  audienceToFormValues,
  changedDefinition,
  formValuesToAudienceDefinition,
  MOST_POSTS,
  validateAudienceForm,
  type AudienceFormValues,
  type SocialAudience,
} from "./audience";

interface AudienceDialogProps {
  brandId: string;
  /** A new one without it. */
  audience: SocialAudience | undefined;
  onClose: () => void;
}

export function AudienceDialog({ brandId, audience, onClose }: AudienceDialogProps) {
  const { t } = useTranslation("socialAudiences", { keyPrefix: "editor" });
  const { t: tiers } = useTranslation("socialGraph", { keyPrefix: "influencers.tiers" });
  const { currency } = useOpenBrand();
  const accounts = useSocialAccounts(brandId);
  const able = filterAccountsByCapabilities(accounts.data ?? [], ["comments"]).filter(
    ({ platform }) => !audience || platform === audience.platform,
  );
  const [accountId, setAccountId] = useState<number>();
  const account = able.find(({ id }) => id === accountId) ?? able[0];
  const current = audienceToFormValues(audience ?? { name: "", definition: {} });
  const path = audiencesPath(brandId);

  const save = useWrite({
    write: (body: object, attempt) =>
      audience ? apiClient.patch(`${path}/${audience.id}`, body, attempt) : apiClient.post(path, body, attempt),
    refreshes: { path },
    success: t(audience ? "saved" : "created"),
    failure: t("saveFailed"),
  });
  function submit(values: AudienceFormValues, { saved }: { saved: AudienceFormValues }) {
    const name = values.name.trim();
    if (!audience) {
      const definition = audienceDefinitionBody(formValuesToAudienceDefinition(values));
      return save({ platform: account?.platform ?? "instagram", name, definition });
    }
    const definition = changedDefinition(audience.sentDefinition, saved, values);
    return save({ ...(name !== saved.name && { name }), ...(definition && { definition }) });
  }
  function validate(values: AudienceFormValues) {
    const { rules, ...problems } = validateAudienceForm(values);
    // Its rules may be of a kind that this form doesn't know.
    const isUntouched = audience && !changedDefinition(audience.sentDefinition, current, values);
    return Object.fromEntries(
      Object.entries({ ...problems, ...(!isUntouched && rules && { rules }) }).map(([field, error]) => [
        field,
        t(`errors.${error}`, { count: MOST_POSTS }),
      ]),
    );
  }

  return (
    <FormDialog<AudienceFormValues>
      size="lg"
      title={t(audience ? "editTitle" : "createTitle")}
      initialValues={current}
      validate={validate}
      onSubmit={submit}
      onClose={onClose}
    >
      {({ patch }) => (
        <>
          <TextField name="name" label={t("name")} required={t("errors.nameRequired")} isFirst />
          {able.length > 1 && (
            <FormControl label={t("account")} hint={t("accountHint")}>
              <SocialAccountSelector
                accounts={able}
                value={account!.id}
                ariaLabel={t("account")}
                onChange={(id) => {
                  setAccountId(id!);
                  if (able.find((each) => each.id === id)?.platform !== account!.platform)
                    patch({ commentedMediaExternalIds: [], inFriendGroupId: null });
                }}
              />
            </FormControl>
          )}
          <Field name="rules">{() => <p className="tw:m-0 tw:text-sm tw:text-ink-soft">{t("rulesHint")}</p>}</Field>
          <FormSection title={t("engagement")}>
            <TextField name="minComments" label={t("minComments")} inputMode="numeric" />
            {account && <FriendGroupField key={account.id} brandId={brandId} account={account} />}
            <SelectField
              name="influencerTier"
              label={t("tier")}
              isClearable
              placeholder={t("anyTier")}
              options={INFLUENCER_TIERS.map((value) => ({
                value,
                label: `${tiers(`${value}.label`)} — ${tiers(`${value}.hint`)}`,
              }))}
            />
            <CheckboxField name="dmEngaged" label={t("dmEngaged")} />
            <Field<string[]> name="commentedMediaExternalIds" label={t("posts")} hint={t("postsHint")}>
              {({ id, value, set }) => (
                <PostMultiSelect
                  key={account?.id}
                  id={id}
                  brandId={brandId}
                  accountId={account?.id ?? null}
                  ariaLabel={t("posts")}
                  value={value}
                  onChange={set}
                  maxSelected={MOST_POSTS}
                />
              )}
            </Field>
          </FormSection>
          <FormSection title={t("purchase")}>
            <Field<number | null> name="hasPurchasedEventId" label={t("event")}>
              {({ id, value, set }) => (
                <EventPicker
                  id={id}
                  brandId={brandId}
                  isClearable
                  value={value ? String(value) : ""}
                  onChange={(eventId: string) => set(Number(eventId) || null)}
                />
              )}
            </Field>
            <TextField
              name="minTotalSpend"
              label={t("minSpend", { currency })}
              hint={t("minSpendHint")}
              inputMode="decimal"
            />
            <CheckboxField name="noPurchase" label={t("noPurchase")} />
          </FormSection>
        </>
      )}
    </FormDialog>
  );
}

/** The friend groups of one account; one that was chosen before may be another's. */
function FriendGroupField({ brandId, account }: { brandId: string; account: SocialAccount }) {
  const { t } = useTranslation("socialAudiences", { keyPrefix: "editor" });
  const analysis = useCurrentAnalysis(brandId, account.id).data;
  const source: OptionSource<SearchOption> = {
    key: ["friend-groups", brandId, analysis?.id],
    async search(typed, { page }) {
      if (!analysis) return { options: [], hasMore: false };
      const request = { page, pageSize: 50 };
      const { rows, hasMore } = await friendGroupsQuery(brandId, analysis.id).fetchPage(
        request,
        new AbortController().signal,
      );
      const options = rows.map(({ id, label, size }) => ({
        value: String(id),
        label: t("groupOption", { name: label || `#${id}`, count: size }),
      }));
      return { options: options.filter(({ label }) => label.toLowerCase().includes(typed.toLowerCase())), hasMore };
    },
  };
  return (
    <Field<number | null>
      name="inFriendGroupId"
      label={t("friendGroup")}
      hint={analysis === null && t("noFriendGroups")}
    >
      {({ id, value, set }) => (
        <SearchSelect
          id={id}
          isClearable
          source={source}
          value={value ? String(value) : ""}
          onChange={(groupId: string) => set(Number(groupId) || null)}
        />
      )}
    </Field>
  );
}
