/*
 * Lists a brand's voice profiles and lets the user generate, activate, edit and delete them. The
 * dialog reads them with `brandVoiceQuery`, and each write names the same path to refresh, so the
 * list follows what was saved. The editor opens on top of it, for a new profile or an existing
 * one. Its values pass through a chain of small functions: `valuesOf` makes a profile into form
 * fields, `withSampleList` splits the samples into lines, and `toBody` builds the request. An edit
 * is laid over the newest stored profile before only the differences are sent.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { queryClient } from "@/kernel/cache/query-client";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf, withEdits } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { SecondaryActions } from "@/kit/actions/Actions";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TagsField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { socialAccountOptionLabel } from "../accounts/social-accounts";
import { brandVoicePath, brandVoiceProfileBody, brandVoiceQuery, type BrandVoiceProfile } from "./brand-voice";
import type { SocialPublishingAccount } from "./publishing-accounts";

interface BrandVoiceDialogProps {
  brandId: string;
  accounts: readonly SocialPublishingAccount[];
  /**
   * Called to close the dialog; the editor gets an `onClose` of its own that leads back to the
   * list.
   */
  onClose: () => void;
}

/** How everything that is written for the brand should sound. */
export function BrandVoiceDialog({ brandId, accounts, onClose }: BrandVoiceDialogProps) {
  const { t } = useTranslation("socialVoice");
  // Account labels take their words from the `social` catalogue, not from the dialog's own.
  const { t: social } = useTranslation("social");
  const format = useFormat();
  const path = brandVoicePath(brandId);
  const profiles = useQuery(brandVoiceQuery(brandId));
  // Undefined while the editor is closed, "new" for an empty form, otherwise the profile as it was
  // when "edit" was pressed.
  const [edited, setEdited] = useState<BrandVoiceProfile | "new">();

  // Shared by the three writes: activating or deleting one profile can alter what the others show,
  // so the whole list is loaded again.
  const refreshes = { path };
  // Has no success text; the refreshed list and the button's changing label have to tell.
  const generate = useWrite({
    write: (_: void, attempt) => apiClient.post(`${path}/generate`, {}, attempt),
    refreshes,
    failure: t("toast.generateFailed"),
  });
  const activate = useWrite({
    write: ({ id }: BrandVoiceProfile, attempt) => apiClient.post(`${path}/${id}/activate`, {}, attempt),
    refreshes,
    success: t("toast.activated"),
    failure: t("toast.activateFailed"),
  });
  // Asks before it deletes. The question is drawn through `remove.dialog` below; without that
  // element it could not appear.
  const remove = useWrite({
    write: ({ id }: BrandVoiceProfile, attempt) => apiClient.delete(`${path}/${id}`, attempt),
    refreshes,
    success: t("toast.deleted"),
    failure: t("toast.deleteFailed"),
    confirm: {
      title: t("deleteConfirm.title"),
      message: t("deleteConfirm.description"),
      confirmLabel: t("deleteConfirm.confirm"),
      cancelLabel: t("deleteConfirm.keep"),
      tone: "danger",
    },
  });

  // A profile belongs to one account or to the whole brand. An `accountId` that matches none of
  // `accounts`, null among them, reads as the brand.
  function scopeOf({ accountId }: BrandVoiceProfile): string {
    const account = accounts.find(({ id }) => id === accountId);
    return account ? t("scope.account", { account: socialAccountOptionLabel(account, social) }) : t("scope.brand");
  }
  // Parts that don't apply come out as false or empty and are filtered away where they are joined,
  // so no separator is left over. The count is compared with 0, which keeps a bare "0" from being
  // tested by its own value. A source without a text gives "" and drops out as well.
  const factsOf = (profile: BrandVoiceProfile) => [
    scopeOf(profile),
    profile.source && t(`source.${profile.source}`, { defaultValue: "" }),
    profile.derivedFromCount > 0 && t("manager.derivedFromCount", { count: profile.derivedFromCount }),
    profile.status === "active" &&
      profile.activatedAt &&
      t("manager.activatedAt", { date: format.day(profile.activatedAt) }),
  ];

  return (
    <BaseModal
      isOpen
      title={t("manager.title")}
      size="lg"
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" data-confirms isLoading={generate.isPending} onClick={() => generate.start()}>
            {t(generate.isPending ? "manager.generating" : "manager.generate")}
          </Button>
          <Button onClick={() => setEdited("new")}>{t("manager.create")}</Button>
        </>
      }
      additionalContent={
        <>
          {remove.dialog}
          {edited && (
            <BrandVoiceEditor
              brandId={brandId}
              accounts={accounts}
              profile={edited === "new" ? undefined : edited}
              onClose={() => setEdited(undefined)}
            />
          )}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p className="tw:text-ink-soft">{t("manager.subtitle")}</p>
        <LoadState
          of={profiles}
          failedTitle={t("manager.loadFailed")}
          empty={<EmptyState title={t("manager.empty.title")} description={t("manager.empty.description")} />}
        >
          {(rows) =>
            rows.map((profile) => (
              <SurfaceCard as="section" key={profile.id}>
                <SectionHeader
                  level={3}
                  title={profile.label || t("manager.title")}
                  actions={
                    <SecondaryActions
                      size="sm"
                      actions={[
                        profile.status !== "active" && {
                          label: t("manager.activate"),
                          // Offered for profiles that aren't active; for the active one the entry
                          // is false.
                          onClick: () => activate.start(profile),
                        },
                        { label: t("manager.edit"), onClick: () => setEdited(profile) },
                        { label: t("manager.delete"), variant: "danger", onClick: () => remove.start(profile) },
                      ]}
                    />
                  }
                >
                  <StatusBadge size="small" status={profile.status} texts="socialVoice:status" />
                </SectionHeader>
                {profile.summary && <p className="tw:mt-2 tw:mb-0">{profile.summary}</p>}
                <p className="tw:mt-1 tw:mb-0 tw:text-sm tw:text-ink-soft">
                  {factsOf(profile).filter(Boolean).join(" · ")}
                </p>
              </SurfaceCard>
            ))
          }
        </LoadState>
      </div>
    </BaseModal>
  );
}

/**
 * Form fields can't hold null, so missing texts become "" and missing lists become []. The sample
 * captions share one text area, one to a line. Called without a profile, it gives the empty form.
 */
const valuesOf = (profile?: BrandVoiceProfile) => ({
  accountId: profile?.accountId ?? "",
  label: profile?.label ?? "",
  summary: profile?.summary ?? "",
  toneOfVoice: profile?.toneOfVoice ?? "",
  emojiStyle: profile?.emojiStyle ?? "",
  hashtagStyle: profile?.hashtagStyle ?? "",
  preferred: profile?.vocabulary.preferred ?? [],
  avoid: profile?.vocabulary.avoid ?? [],
  samples: profile?.sampleCaptions.join("\n") ?? "",
});

/**
 * Derived from `valuesOf`, so a field added there reaches the types of the later steps as well.
 */
type VoiceValues = ReturnType<typeof valuesOf>;

/**
 * Undoes the joining in `valuesOf`: "Hello\n\n Bye " becomes ["Hello", "Bye"], as lines are
 * trimmed and blank ones dropped. A caption that itself has a line break therefore comes back as
 * two.
 */
const withSampleList = ({ samples, ...values }: VoiceValues) => ({
  ...values,
  sampleCaptions: samples.split("\n").flatMap((line) => line.trim() || []),
});

/**
 * The account's choice is a text in the form: "" becomes 0 and then null, for the whole brand,
 * while "12" becomes 12. The two word lists go together under `vocabulary`.
 */
const toBody = ({ accountId, preferred, avoid, ...rest }: ReturnType<typeof withSampleList>) =>
  brandVoiceProfileBody({ ...rest, accountId: Number(accountId) || null, vocabulary: { preferred, avoid } });

interface BrandVoiceEditorProps extends BrandVoiceDialogProps {
  /**
   * Undefined makes this the form for a new profile; the key is required, so the caller has to say
   * which it is.
   */
  profile: BrandVoiceProfile | undefined;
}

/**
 * One form for both cases: `profile` decides between creating and changing, and with that the
 * title, the success text and whether a draft has a place to be kept.
 */
function BrandVoiceEditor({ brandId, accounts, profile, onClose }: BrandVoiceEditorProps) {
  const { t } = useTranslation("socialVoice");
  const { t: editor } = useTranslation("socialVoice", { keyPrefix: "editor" });
  const { t: social } = useTranslation("social");
  const path = brandVoicePath(brandId);
  const save = useWrite({
    // `values` is what the form holds now, and `saved` is what those edits are measured against.
    async write({ values, saved }: Record<"values" | "saved", VoiceValues>, attempt) {
      // A new profile has nothing to be merged with, so all fields are sent.
      if (!profile) return apiClient.post(path, toBody(withSampleList(values)), attempt);
      // The words are stored as one, so the edits go onto what they are by now.
      const all = await queryClient.fetchQuery({ ...brandVoiceQuery(brandId), staleTime: 0 });
      // All three are split into sample lists first, so that samples are merged line by line and
      // not as one long text. The order matters: what is stored now, what the edits began from,
      // and what the user has.
      const [now, before, own] = [valuesOf(currentOf(all, profile)), saved, values].map(withSampleList);
      // Both sides go through `toBody`, so they are compared in the shape that is sent. The two
      // word lists share the one key `vocabulary`, and the edited one is laid over the present
      // lists so that a word added by somebody else isn't overwritten.
      const changes = changesOf(toBody(now!), toBody(withEdits(now!, before!, own!)));
      // Where nothing differs, for example because the stored profile already has the same edits,
      // no request is sent and the write still ends well.
      return Object.keys(changes).length ? apiClient.patch(`${path}/${profile.id}`, changes, attempt) : undefined;
    },
    refreshes: { path },
    success: t(profile ? "toast.saved" : "toast.created"),
    failure: t("toast.saveFailed"),
  });
  // The empty value stands for the whole brand and must stay "", which `valuesOf` gives for a
  // missing account and `toBody` turns into null.
  const scopes = [
    { value: "" as const, label: t("scope.brand") },
    ...accounts.map((account) => ({ value: account.id, label: socialAccountOptionLabel(account, social) })),
  ];
  // The draft is kept under the profile's id, so texts typed for two profiles don't mix; a new
  // profile has no id yet and no place for a draft.
  return (
    <FormDialog
      size="lg"
      title={editor(profile ? "editTitle" : "createTitle")}
      draftPlace={profile && `brand-voice/${profile.id}`}
      submitLabel={editor("save")}
      cancelLabel={editor("cancel")}
      initialValues={valuesOf(profile)}
      // Several people add words and samples, which are merged.
      now={asListed(brandVoiceQuery(brandId), profile, (now) => {
        // Takes out the three merged fields, so that another person's change to them isn't
        // reported as a clash; the other fields are still compared.
        const { preferred: _, avoid: _avoided, samples: _samples, ...texts } = valuesOf(now);
        return texts;
      })}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <FieldRow>
        <TextField name="label" label={editor("label")} required />
        <SelectField name="accountId" label={t("scope.label")} options={scopes} wrapLabels />
      </FieldRow>
      <TextAreaField name="summary" label={editor("summary")} hint={editor("summaryHint")} />
      <TextField name="toneOfVoice" label={editor("toneOfVoice")} placeholder={editor("toneOfVoicePlaceholder")} />
      <FieldRow>
        <TextField name="emojiStyle" label={editor("emojiStyle")} placeholder={editor("emojiStylePlaceholder")} />
        <TextField name="hashtagStyle" label={editor("hashtagStyle")} placeholder={editor("hashtagStylePlaceholder")} />
        <TagsField name="preferred" label={editor("preferredWords")} hint={editor("wordsHint")} />
        <TagsField name="avoid" label={editor("avoidedWords")} hint={editor("wordsHint")} />
      </FieldRow>
      <TextAreaField name="samples" label={editor("sampleCaptions")} hint={editor("sampleCaptionsHint")} rows={4} />
    </FormDialog>
  );
}
