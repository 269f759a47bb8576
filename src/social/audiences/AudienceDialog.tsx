/*
 * Creates an audience or edits one, in a form whose choices partly depend on a social account.
 * Stored rules become form values on opening, and on saving they become a definition again. A new
 * audience is posted whole, while an edit first reads the server's present copy and sends only
 * what changed. The chosen account is not saved itself: it decides which friend groups and posts
 * are on offer, and the network of a new audience.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { layOver } from "@/kernel/form/form-values";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Field } from "@/kit/form/Field";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { FormSection } from "@/kit/form/FormSection";
import { TextField } from "@/kit/form/TextField";
import { Select } from "@/kit/select/Select";
import { allFriendGroupsQuery, INFLUENCER_TIERS, useCurrentAnalysis } from "../graph/friend-groups";
import { PostMultiSelect } from "../posts/PostMultiSelect";
import { filterAccountsByCapabilities, useSocialAccounts, type SocialAccount } from "../accounts/social-accounts";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import {
  audienceDefinitionBody,
  audiencesPath,
  audienceToFormValues,
  changedDefinition,
  formValuesToAudienceDefinition,
  MOST_POSTS,
  SocialAudience,
  validateAudienceForm,
  type AudienceFormValues,
} from "./audience";

interface AudienceDialogProps {
  brandId: string;
  /** A new one without it. */
  audience: SocialAudience | undefined;
  onClose: () => void;
}

export function AudienceDialog({ brandId, audience, onClose }: AudienceDialogProps) {
  const { t } = useTranslation("socialAudiences", { keyPrefix: "editor" });
  const { t: social } = useTranslation("social");
  const { t: tiers } = useTranslation("socialGraph", { keyPrefix: "influencers.tiers" });
  const { currency } = useOpenBrand();
  const accounts = useSocialAccounts(brandId);
  // An existing audience keeps its network, as the patch below never sends one, so only accounts
  // of that network are offered. The list is empty until the accounts have loaded, and the fields
  // that need an account stay away until then.
  const able = filterAccountsByCapabilities(accounts.data ?? [], ["comments"]).filter(
    ({ platform }) => !audience || platform === audience.platform,
  );
  const [accountId, setAccountId] = useState<number>();
  // The first fitting account stands in until one is picked, and again if the picked one drops out
  // of the list.
  const account = able.find(({ id }) => id === accountId) ?? able[0];
  // Worked out anew on each render, so a changed `audience` gives the form new initial values, and
  // `validate` compares with the same values.
  const current = audienceToFormValues(audience ?? { name: "", definition: {} });
  const path = audiencesPath(brandId);

  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", AudienceFormValues>, attempt) {
      const name = values.name.trim();
      if (!audience) {
        // The conversion drops numbers that don't fit without a word, so it counts on `validate`
        // having refused them before.
        const definition = audienceDefinitionBody(formValuesToAudienceDefinition(values));
        return apiClient.post(path, { platform: account?.platform ?? "instagram", name, definition }, attempt);
      }
      // The server takes all rules together, so the changes go onto its copy of this moment.
      const own = `${path}/${audience.id}`;
      const now = readAnswer(SocialAudience, await apiClient.get(own));
      // Three states meet here: `before` is what the server holds now, `saved` is what the form
      // started from and `values` is what the user submits. Comparing with `before` and not with
      // `saved` keeps the rules that a colleague changed while the dialog was open from being
      // overwritten by old ones.
      const before = audienceToFormValues(now);
      const definition = changedDefinition(now.sentDefinition, before, layOver(before, saved, values));
      // The name goes along only if it differs from the one the form started with, and the
      // definition only if a rule changed. An undefined definition means no change, while an empty
      // object is truthy and is sent, which clears the rules.
      return apiClient.patch(own, { ...(name !== saved.name && { name }), ...(definition && { definition }) }, attempt);
    },
    refreshes: { path },
    success: t(audience ? "saved" : "created"),
    failure: t("saveFailed"),
  });
  function validate(values: AudienceFormValues) {
    // The missing-rules error is taken out because it needs a second look. An audience whose only
    // rule is unknown to this form looks as if it had none, yet it must still be possible to
    // rename it, so the error is dropped while the rules are as they were.
    const { rules, ...problems } = validateAudienceForm(values);
    // Its rules may be of a kind that this form doesn't know.
    const isUntouched = audience && !changedDefinition(audience.sentDefinition, current, values);
    // Turns the error codes into translated texts per field. Fields without a problem have no
    // entry, so a valid form gives an empty object.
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
      draftPlace={audience && `audience/${audience.id}`}
      initialValues={current}
      validate={validate}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      {({ patch, values }) => (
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
                  // `account` is still the former one here, since the new state only shows on the
                  // next render. Post ids and friend groups belong to a network, so they are
                  // emptied when it changes, but a switch between two accounts of the same network
                  // keeps them.
                  if (able.find((each) => each.id === id)?.platform !== account!.platform)
                    patch({ commentedMediaExternalIds: [], inFriendGroupId: null });
                }}
              />
            </FormControl>
          )}
          <Field name="rules">{() => <p className="tw:text-sm tw:text-ink-soft">{t("rulesHint")}</p>}</Field>
          <FormSection title={t("engagement")}>
            <FigureTextField name="minComments" label={t("minComments")} />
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
            {account && (
              <Field<string[]> name="commentedMediaExternalIds" label={t("posts")} hint={t("postsHint")}>
                {({ id, value, set }) => (
                  <PostMultiSelect
                    key={account.id}
                    id={id}
                    brandId={brandId}
                    accountId={account.id}
                    ariaLabel={t("posts")}
                    missingLabel={t("otherPost")}
                    value={value}
                    onChange={set}
                    maxSelected={MOST_POSTS}
                  />
                )}
              </Field>
            )}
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
            <FigureTextField
              name="minTotalSpend"
              label={t("minSpend", { currency })}
              hint={t("minSpendHint")}
              currency={currency}
            />
            <CheckboxField
              name="noPurchase"
              label={t("noPurchase")}
              hint={values.noPurchase && social("knownBuyersHint")}
            />
          </FormSection>
        </>
      )}
    </FormDialog>
  );
}

/** The friend groups of one account; one that was chosen before may be another's. */
function FriendGroupField({ brandId, account }: { brandId: string; account: SocialAccount }) {
  const { t } = useTranslation("socialAudiences", { keyPrefix: "editor" });
  const { t: graph } = useTranslation("socialGraph", { keyPrefix: "groups" });
  // The value null means that there is no analysis and brings the hint below, while undefined
  // doesn't.
  const analysis = useCurrentAnalysis(brandId, account.id).data;
  // The groups hang on the analysis, so the query stays disabled until there is one and the
  // fallback id isn't asked for.
  const groups = useQuery({ ...allFriendGroupsQuery(brandId, analysis?.id ?? ""), enabled: !!analysis });
  // The select works with text values, so the ids become strings here and numbers again in
  // `onChange`.
  const options = (groups.data ?? []).map(({ id, label, size }) => ({
    value: String(id),
    label: t("groupOption", { name: label || graph("defaultLabel", { id }), count: size }),
  }));
  // A chosen group that isn't among the options, because they are still loading or it belongs to
  // another account, still gets an entry with a default label. Otherwise the field would look
  // empty although the rule is set.
  const optionOf = (id: number) =>
    options.find(({ value }) => value === String(id)) ?? { value: String(id), label: graph("defaultLabel", { id }) };
  return (
    <Field<number | null>
      name="inFriendGroupId"
      label={t("friendGroup")}
      hint={analysis === null && t("noFriendGroups")}
    >
      {({ id, value, set }) => (
        <Select
          id={id}
          isClearable
          isDropdownSearchable
          isLoading={groups.isLoading}
          options={options}
          value={value === null ? null : optionOf(value)}
          onChange={(option) => set(option && Number(option.value))}
        />
      )}
    </Field>
  );
}
