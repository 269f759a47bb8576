/*
 * Puts the cards of the details form together and offers to save or discard what was edited. All
 * of its state comes from useDetailsForm: the Formik form goes to the fields through
 * FormikProvider, the lists of changed and just saved fields reach the cards through EditsContext,
 * and the pending uploads have a provider of their own. The kind of event and the domain decide
 * which cards appear. Saving goes through details.submit, whose argument tells a draft save from a
 * full one.
 */
import { FormikProvider } from "formik";
import type { FormEvent } from "react";
import { useTranslation } from "react-i18next";
import { ShopifySection } from "@/brands/ShopifySection";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { FormExtrasContext } from "@/kit/form/useForm";
import type { Event } from "@/kernel/events/event";
import { PendingUploads } from "@/kernel/uploads/useUpload";
import { useIsVlDomain } from "../form/form-config";
import {
  ConfirmationTextCard,
  DescriptionCard,
  ImagesCard,
  LinksCard,
  ShareImagesCard,
  TagsCard,
} from "./cards/content-cards";
import { DetailsCard } from "./cards/DetailsCard";
import { EditsContext } from "./cards/FormCard";
import { HostingCard, OnlineSettingsCard } from "./cards/online-cards";
import { CurrenciesCard, NftCard, PayoutCard, ScanRulesCard } from "./cards/selling-cards";
import { TimesCard } from "./cards/TimesCard";
import { PartnerListingCards, TypeCard } from "./cards/TypeCard";
import { VenueCard } from "./cards/VenueCard";
import { ConflictNotice } from "./ConflictNotice";
import { hasVenueChanged } from "./save-questions";
import { useDetailsForm, type DetailsForm } from "./useDetailsForm";

/** The details of an event, in person or online. */
export function EventForm({ event }: { event: Event }) {
  const isVlDomain = useIsVlDomain();
  const details = useDetailsForm(event);
  // The saved values are compared with the current ones for the venue card, while the changed
  // fields drive both the save bar and the guard against leaving.
  const { form, saved, changed, overruled } = details;

  // The save button is a submit button, so a click on it comes through here as does Enter in a
  // field. The form's noValidate keeps the browser's own checks from stopping the event before it
  // arrives.
  function submit(submission: FormEvent) {
    // Comes before the check of the target, so that the submit of an inner form can't make the
    // browser load the page anew either.
    submission.preventDefault();
    // The submit of a dialog's own form comes by here too.
    if (submission.target === submission.currentTarget) details.submit(false);
  }

  // The question dialog and the leaving guard stand outside the form element, so their events
  // don't pass through submit above. The guard answers true only when no field is changed and no
  // upload is pending: with no edits but one running upload, it answers false.
  return (
    <FormikProvider value={form}>
      <EditsContext value={details}>
        <form noValidate onSubmit={submit} className="tw:flex tw:flex-col tw:gap-4 tw:[&_input]:scroll-my-24">
          {overruled && <ConflictNotice overruled={overruled} onChange={details.setOverruled} />}
          <PendingUploads value={details.uploads}>
            <DetailsCard />
            <TimesCard />
            {event.isOnlineEvent ? (
              <HostingCard />
            ) : (
              <VenueCard hasVenueChanged={hasVenueChanged(saved, form.values)} />
            )}
            <DescriptionCard />
            <ImagesCard />
            {isVlDomain ? <PartnerListingCards /> : <TypeCard />}
            <TagsCard />
            {event.isOnlineEvent ? <OnlineSettingsCard /> : <ConfirmationTextCard />}
            <LinksCard />
            <ShareImagesCard />
            {!event.isOnlineEvent && (
              <>
                <NftCard />
                <CurrenciesCard />
                <ScanRulesCard />
              </>
            )}
            <PayoutCard />
            {/* Only this section brings its own check: what the other fields require depends on the kind of save. */}
            <FormExtrasContext
              value={{ addCheck: details.addCheck, refusals: {}, submit: () => details.submit(false) }}
            >
              <ShopifySection type="event" id={event.id} />
            </FormExtrasContext>
          </PendingUploads>
          <SaveBar details={details} isDraft={!!event.flagDraft} />
        </form>
      </EditsContext>
      {details.questionDialog}
      <RouteLeavingGuard routerWillLeave={() => changed.length === 0 && details.uploads.size === 0} />
    </FormikProvider>
  );
}

/**
 * Sticks to the bottom of the form while there is something to save. An edited event that isn't a
 * draft gets discard and save, an untouched draft gets both ways of saving but no discard, and an
 * edited draft gets all three.
 */
function SaveBar({ details, isDraft }: { details: DetailsForm; isDraft: boolean }) {
  const { t } = useTranslation(["common", "events"]);
  const { confirm, dialog } = useConfirm();
  // The request to check the fields waits until submitCount has left 0, so a form that merely
  // opens with invalid values doesn't greet the user with it.
  const { isSubmitting, submitCount, isValid } = details.form;
  const isEdited = details.changed.length > 0;
  // A draft is finished by its save, also when nothing was changed.
  if (!isEdited && !isDraft) return null;

  // Edits are dropped only after the user agrees in the dialog; any other answer leaves the form
  // as it is.
  async function discard() {
    const question = { title: t("events:details.discardQuestion"), confirmLabel: t("discardChanges") };
    if (await confirm({ ...question, tone: "danger" })) details.discard();
  }

  // The confirm dialog is rendered inside the bar, and so inside the event's form in React's tree.
  // A submit event from it would bubble up to EventForm, where the target check ignores it.
  return (
    <div
      data-save-bar
      className="tw:sticky tw:bottom-3 tw:z-(--z-sticky) tw:flex tw:flex-wrap tw:items-center tw:justify-end tw:gap-2 tw:rounded-card tw:bg-surface tw:px-3 tw:py-2.5 tw:shadow-floating"
    >
      <output className="tw:grow tw:pl-1 tw:text-sm tw:text-ink-soft">
        {submitCount > 0 && !isValid ? (
          <span className="tw:text-danger">{t("events:details.checkFields")}</span>
        ) : (
          t(isEdited ? "events:details.unsaved" : "events:details.upToDate")
        )}
      </output>
      {isEdited && (
        <Button variant="ghost" disabled={isSubmitting} onClick={discard}>
          {t("events:details.discard")}
        </Button>
      )}
      <div className="tw:flex tw:flex-wrap tw:justify-end tw:gap-2">
        {isDraft && (
          <Button data-confirms variant="tertiary" disabled={isSubmitting} onClick={() => details.submit(true)}>
            {t("events:onlineEventForm.saveAsDraft")}
          </Button>
        )}
        <Button type="submit" isLoading={isSubmitting}>
          {t("events:onlineEventForm.saveEvent")}
        </Button>
      </div>
      {dialog}
    </div>
  );
}
