/*
 * Shows the fields that choose a campaign's recipients and swaps them by campaign type. Friend
 * groups, influencer tiers, the `fomo` type and smart segments each return their own fields early;
 * the remaining types share the post picker at the end. All of them work on the surrounding
 * campaign form, so this component keeps no state of its own.
 */
import { useTranslation } from "react-i18next";
import { Field } from "@/kit/form/Field";
import { CheckboxField, CheckboxGroupField, NumberField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Hint } from "@/kit/popups/Hint";
import { INFLUENCER_TIERS } from "../graph/friend-groups";
import type { SocialCampaignFormValues } from "./campaign-form";
import { CampaignCommentPicker, CampaignPostPicker, FriendGroupPicker } from "./target-pickers";

/** Whom the campaign messages, by its type. */
export function CampaignTargetingFields({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "create" });
  const { t: social } = useTranslation("social");
  const { t: tiers } = useTranslation("socialGraph", { keyPrefix: "influencers.tiers" });
  const { values, patch } = useForm<SocialCampaignFormValues>();
  const { campaignType: type, accountId, mediaId } = values;

  // Groups are picked within an account, so a hint stands in until one is chosen. The key remounts
  // the picker when the account changes, so it keeps no state from the former one.
  if (type === "friend_group")
    return (
      <Field<number[]> name="groupIds" label={t("friendGroups")} hint={t("friendGroupsHint")} required>
        {({ id, value, set }) =>
          accountId ? (
            <FriendGroupPicker key={accountId} {...{ id, brandId, accountId, value }} onChange={set} />
          ) : (
            <p className="tw:text-ink-soft">{t("pickAccountFirst")}</p>
          )
        }
      </Field>
    );
  if (type === "influencer_outreach")
    return (
      <CheckboxGroupField
        name="tiers"
        label={t("tiers")}
        hint={t("tiersHint")}
        required
        options={INFLUENCER_TIERS.map((tier) => ({
          value: tier,
          label: `${tiers(`${tier}.label`)} — ${tiers(`${tier}.hint`)}`,
        }))}
      />
    );
  // There is no audience to pick here, just whether to leave customers out. The hint about known
  // buyers shows once that box is ticked.
  if (type === "fomo")
    return (
      <fieldset aria-label={t("fomoAudience")} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
        <span className="tw:font-medium">{t("fomoAudience")}</span>
        <Hint text={t("fomoHint")} />
        <CheckboxField
          name="excludeCustomers"
          label={t("fomoExclude")}
          hint={values.excludeCustomers && social("knownBuyersHint")}
        />
      </fieldset>
    );
  // Neither rule is marked as required. The hint about known buyers shows for "buyers" and
  // "non_buyers", because "any" doesn't depend on purchases.
  if (type === "smart_segment")
    return (
      <>
        <NumberField
          name="minComments"
          label={t("minComments")}
          hint={t("minCommentsHint")}
          placeholder={t("minCommentsPlaceholder")}
          min={2}
        />
        <Field<SocialCampaignFormValues["segmentPurchase"]>
          name="segmentPurchase"
          label={t("segmentPurchase")}
          hint={values.segmentPurchase !== "any" && social("knownBuyersHint")}
        >
          {({ value, set }) => (
            <SegmentedSwitch
              isFullWidth
              stackOnSmallScreens
              ariaLabel={t("segmentPurchase")}
              value={value}
              onChange={set}
              options={[
                { value: "any", label: t("segmentPurchaseAny") },
                { value: "buyers", label: t("segmentPurchaseBuyers") },
                { value: "non_buyers", label: t("segmentPurchaseNonBuyers") },
              ]}
            />
          )}
        </Field>
      </>
    );
  // Comment ids belong to one post, so picking another post sets `mediaId` and empties
  // `commentIds` in a single patch; otherwise the form would keep ids from the former post.
  // Picking the same post again is ignored, which keeps the comments already ticked. The comment
  // picker waits for a post and is keyed by it, so it starts afresh for each one, just as the post
  // picker does for each account. The keyword field is for `bulk_post` alone.
  return (
    <>
      <Field<string> name="mediaId" label={t("post")} required>
        {({ id, value }) => (
          <CampaignPostPicker
            key={accountId}
            {...{ id, brandId, accountId, value }}
            onChange={(postId) => postId !== value && patch({ mediaId: postId, commentIds: [] })}
          />
        )}
      </Field>
      {type === "bulk_post" && <TextField name="keyword" label={t("keyword")} hint={t("keywordHint")} />}
      {type === "bulk_comments" && mediaId && (
        <Field<number[]> name="commentIds" label={t("comments")} required>
          {({ id, value, set }) => (
            <CampaignCommentPicker key={mediaId} {...{ id, brandId, value }} postId={mediaId} onChange={set} />
          )}
        </Field>
      )}
    </>
  );
}
