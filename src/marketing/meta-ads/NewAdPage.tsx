/*
 * Creates a Meta ad in two stages: NewAdPage obtains an access token through the Meta sign-in, and
 * NewAdForm is mounted only once there is one. The form loads the user's ad accounts and pages,
 * and attributesOf turns its draft into the payload for both the preview and the final write.
 * Submitting validates the draft and asks for confirmation with AdReview; after publishing, the
 * list of ads is refreshed and the user is taken to it. The chosen account settles the currency,
 * on which both amounts depend.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Form, FormFailure } from "@/kernel/form/Form";
import { MoneyField } from "@/kernel/form/MoneyField";
import { UploadField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TagsField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { PreviewFrame } from "@/kit/html/PreviewFrame";
import { splitNames } from "@/kit/inputs/add-tags";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { AD_ACCOUNTS, MetaAdAccount, MetaNamed, useMetaList, useMetaSignIn } from "../pixels/meta-graph";
import { MetaSignInNotice } from "../pixels/MetaSignInNotice";
import { AdReview } from "./AdReview";
import {
  BLANK_AD,
  createAd,
  generatePreview,
  metaAdsPath,
  OBJECTIVES,
  stopTimeProblemOf,
  toAttributes,
  type AdAttributes,
  type AdDraft,
} from "./meta-ad";

/**
 * Counted from the moment the page is mounted.
 */
const SIGN_IN_AFTER_MS = 1000;
/**
 * Holds for the names of the campaign, the ad set and the ad. 65 characters pass and 66 don't;
 * length counts UTF-16 units, so many emoji count as two.
 */
const NAME_LIMIT = 65;
const COLUMN = "tw:flex tw:flex-col tw:gap-4";

export function NewAdPage() {
  const { t } = useTranslation("marketing", { keyPrefix: "ads" });
  const brand = useOpenBrand();
  // The permissions asked of Meta: to manage ads, to reach business accounts and to list the
  // user's pages, which fill the page field of the form.
  const signIn = useMetaSignIn("ads_management,business_management,pages_show_list");
  // An effect event sees the sign-in as it is when the timer fires, not as it was on mounting. If
  // the user has started it in the meantime, isIdle is false and no second one starts.
  const signInUnasked = useEffectEvent(() => signIn.isIdle && signIn.mutate());
  // The empty list sets the timer once per mount, and the clean-up keeps a sign-in from starting
  // after the user has left the page.
  useEffect(() => {
    const timer = setTimeout(() => signInUnasked(), SIGN_IN_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <DashboardSectionShell
      title={t("newAd")}
      width="focused"
      back={{ to: `/brand/${brand.id}/meta-ads`, label: t("facebookAdvertisements") }}
    >
      {signIn.data ? <NewAdForm accessToken={signIn.data} /> : <MetaSignInNotice signIn={signIn} />}
    </DashboardSectionShell>
  );
}

function NewAdForm({ accessToken }: { accessToken: string }) {
  const { t } = useTranslation("marketing", { keyPrefix: "ads" });
  const brand = useOpenBrand();
  const goOn = useGoOn();
  // A link can fill in part of the form through its query, as the initial values below show.
  const [query] = useSearchParams();
  const accounts = useMetaList(AD_ACCOUNTS, MetaAdAccount);
  const pages = useMetaList("/me/accounts", MetaNamed);
  // The last preview that succeeded. It stays while the draft is edited and when a later attempt
  // fails; empty means that no frame is shown.
  const [previewHtml, setPreviewHtml] = useState("");

  // Accounts that belong to no business are left out. Until the accounts have loaded the list is
  // empty, and accountOf finds nothing.
  const ofBusinesses = accounts.data?.filter(({ business }) => business) ?? [];
  const accountOf = ({ accountId }: AdDraft) => ofBusinesses.find(({ id }) => id === accountId);
  // Falls back from the account to the brand and then to USD, passing over empty texts too. With
  // no account chosen a brand in EUR gives EUR; choosing an account in GBP makes it GBP.
  const currencyOf = (draft: AdDraft) => accountOf(draft)?.currency || brand.currency || "USD";
  // Adds the names of the account and the page, which the draft holds only as ids. A name not
  // found becomes an empty text.
  const attributesOf = (draft: AdDraft) =>
    toAttributes(draft, {
      accessToken,
      accountName: accountOf(draft)?.name ?? "",
      currency: currencyOf(draft),
      pageName: pages.data?.find(({ id }) => id === draft.pageId)?.name ?? "",
    });

  // Works on the draft as it stands, without submitting or validating the form. The button
  // therefore waits for an account, a page and an event.
  const preview = useWrite({
    write: async (draft: AdDraft) => setPreviewHtml(await generatePreview(brand.id, attributesOf(draft))),
  });
  // The ad is identified by brand, account and content. The rest of user is left out of once, so a
  // new access token doesn't make the same ad count as another. Its argument is the finished
  // payload, which the review and createAd then share.
  const create = useWrite({
    write: (attributes: AdAttributes, attempt) => createAd(brand.id, attributes, attempt),
    once: ({ user, ...ad }) => [brand.id, user.accountId, ad],
    confirm: (attributes) => ({
      title: t("reviewYourInformation"),
      message: <AdReview {...attributes} />,
      confirmLabel: t("deployAd"),
    }),
    onSuccess: () => goOn(`/brand/${brand.id}/meta-ads`),
    refreshes: { path: metaAdsPath(brand.id) },
    success: t("published"),
  });

  // A check gives false when all is well and otherwise the text to show.
  const name = { required: true, check: ({ length }: string) => length > NAME_LIMIT && t("campaignNameMaxLength") };
  // Zero and negative amounts are refused; 1 is the smallest that passes.
  const money = { required: true, check: (minor: number) => minor <= 0 && t("aboveZero") };
  function validate(draft: AdDraft) {
    // The time is taken anew at each validation, so an end that was still ahead when typed can be
    // refused on submitting.
    const problem = stopTimeProblemOf(draft, new Date());
    return { stopTime: problem && t(problem) };
  }

  // "?event=12&interest=jazz&interest=folk" starts the draft with event "12" and both interests;
  // without them the event is empty and the list has no entries. Choosing an account clears both
  // amounts if the currency changes by it, and keeps them if it doesn't. Switching automatic
  // bidding either way clears the bid, whose field exists only while bidding is manual, so its
  // required rule doesn't block an automatic bid. The leaving guard lets the user go when nothing
  // was changed or while the form is submitting, since success itself leads to another page.
  return (
    <Form
      initialValues={{ ...BLANK_AD, eventId: query.get("event") ?? "", interests: query.getAll("interest") }}
      validate={validate}
      onSubmit={(draft) => create(attributesOf(draft))}
    >
      {({ values, patch, isDirty, isSubmitting }) => (
        <>
          {accounts.error && (
            <RefreshFailedAlert
              message={t("loadingAdAccountsFailed", { error: accounts.error.message })}
              onRetry={accounts.refetch}
            />
          )}
          {pages.error && (
            <RefreshFailedAlert
              message={t("loadingPagesFailed", { error: pages.error.message })}
              onRetry={pages.refetch}
            />
          )}
          <Card title={t("adCreative")} contentClassName={COLUMN}>
            <FieldRow>
              <SelectField
                name="accountId"
                label={t("account")}
                placeholder={t("selectAdAccount")}
                isLoading={accounts.isFetching}
                hint={
                  accountOf(values)
                    ? t("ownedBy", { name: accountOf(values)?.business?.name })
                    : t("businessAccountsOnly")
                }
                options={ofBusinesses.map((account) => ({ value: account.id, label: account.name }))}
                // An amount means nothing in another currency.
                onChange={(accountId) =>
                  currencyOf({ ...values, accountId }) !== currencyOf(values) &&
                  patch({ dailyBudget: null, bidAmount: null })
                }
                required
              />
              <SelectField
                name="pageId"
                label={t("page")}
                placeholder={t("selectPageForAd")}
                isLoading={pages.isFetching}
                options={pages.data?.map((page) => ({ value: page.id, label: page.name })) ?? []}
                required
              />
            </FieldRow>
            <EventField
              name="eventId"
              label={t("event")}
              placeholder={t("selectEventToPromote")}
              brandId={brand.id}
              required
            />
            <TextField name="headline" label={t("headline")} required />
            <TextAreaField name="message" label={t("text")} required />
            <TextField name="description" label={t("descriptionOptional")} />
            <UploadField name="image" label={t("addAdImage")} hint={t("imageHint")} accept="image/*" />
            <Button
              variant="tertiary"
              fitContent
              disabled={!values.accountId || !values.pageId || !values.eventId}
              isLoading={preview.isPending}
              onClick={() => preview.start(values)}
            >
              {t("generatePreview")}
            </Button>
            {previewHtml && <PreviewFrame title={t("preview")} html={previewHtml} />}
          </Card>
          <Card title={t("adCampaign")} contentClassName={COLUMN}>
            <FieldRow>
              <TextField name="campaignName" label={t("campaignName")} {...name} />
              <SelectField
                name="objective"
                label={t("campaignObjective")}
                placeholder={t("selectCampaignObjective")}
                options={Object.entries(OBJECTIVES).map(([value, text]) => ({ value, label: t(text!) }))}
                required
              />
              <DateField name="startTime" label={t("startTime")} hint={t("startTimeHint")} withTime />
              <DateField name="stopTime" label={t("stopTime")} withTime isEnd required />
            </FieldRow>
          </Card>
          <Card title={t("adSetAndAd")} contentClassName={COLUMN}>
            <FieldRow>
              <TextField name="adSetName" label={t("adSetName")} {...name} />
              <TextField name="adName" label={t("adName")} {...name} />
            </FieldRow>
            <TagsField name="interests" label={t("audience")} hint={t("audienceHint")} split={splitNames} />
            <MoneyField name="dailyBudget" label={t("dailyBudget")} currency={currencyOf(values)} {...money} />
            <ToggleField
              name="isAutobid"
              label={t("useAutomaticBidding")}
              onChange={() => patch({ bidAmount: null })}
            />
            {!values.isAutobid && (
              <MoneyField name="bidAmount" label={t("bidAmount")} currency={currencyOf(values)} {...money} />
            )}
          </Card>
          <FormFailure />
          <Button type="submit" fitContent className="tw:self-end" isLoading={create.isPending}>
            {t("createAd")}
          </Button>
          <RouteLeavingGuard routerWillLeave={() => isSubmitting || !isDirty} />
          {create.dialog}
        </>
      )}
    </Form>
  );
}
