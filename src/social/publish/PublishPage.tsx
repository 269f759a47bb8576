/*
 * Shows the publishing page of the open brand: a header with its actions, one tab below it, and
 * the dialogs that float over both. The page holds the state for the composer and for the two
 * header dialogs, and the tabs reach the composer only through the `compose` callback. Accounts
 * are loaded once here and handed down, so the tabs render only when LoadState passes them on.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { queryClient } from "@/kernel/cache/query-client";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { usePublishTab } from "../frame/publish-tabs";
import { SocialLayout } from "../frame/SocialLayout";
import type { PostComposerProps } from "./composer/PostComposer";
import { publishingAccountsQuery, usePublishingAccounts, type SocialPublishingAccount } from "./publishing-accounts";
import { prefetchQueue, QueueTab } from "./QueueTab";
import { usePostActions } from "./usePostActions";

/**
 * Each of these arrives through a dynamic import, from which the one named export is picked.
 * QueueTab is imported directly instead.
 */
const PlanTab = whenWanted(async () => (await import("../plans/PlanTab")).PlanTab);
const CalendarTab = whenWanted(async () => (await import("./CalendarTab")).CalendarTab);
const PostComposer = whenWanted(async () => (await import("./composer/PostComposer")).PostComposer);
const PostingTimesDialog = whenWanted(async () => (await import("./PostingTimesDialog")).PostingTimesDialog);
const BrandVoiceDialog = whenWanted(async () => (await import("./BrandVoiceDialog")).BrandVoiceDialog);

/**
 * Starts both loads side by side and waits for neither. The results are of use only through the
 * query cache, so nothing is returned.
 */
export function prefetchPublishing(brandId: string): void {
  void queryClient.prefetchQuery(publishingAccountsQuery(brandId));
  void prefetchQueue(brandId);
}

/**
 * Undefined means the composer is closed, while an empty object opens it for a new post. That is
 * why the state below is tested for presence and not for content.
 */
type Composing = Pick<PostComposerProps, "post" | "initialValues">;

export function PublishPage() {
  const { t } = useTranslation("socialPublish");
  const brandId = useOpenBrand().id;
  const accounts = usePublishingAccounts(brandId);
  const [composing, setComposing] = useState<Composing>();
  // One value for both dialogs, so opening one can't leave the other open. The composer has its
  // own state.
  const [open, setOpen] = useState<"times" | "voice">();
  const close = () => setOpen(undefined);
  // Empty until the accounts have loaded, so the posting times action stays out of the header
  // until some account is known to support a schedule.
  const known = accounts.data ?? [];
  return (
    <SocialLayout
      section="publish"
      title={t("title")}
      subtitle={t("subtitle")}
      secondaryActions={[
        known.some(({ supportsPostingSchedule }) => supportsPostingSchedule) && {
          label: t("postingTimes.title"),
          onClick: () => setOpen("times"),
        },
        { label: t("brandVoice.title"), onClick: () => setOpen("voice") },
      ]}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setComposing({})}>
          {t("newPost")}
        </Button>
      }
    >
      <LoadState of={accounts} isEmpty={() => false}>
        {(able) => <PublishTabs brandId={brandId} accounts={able} compose={setComposing} />}
      </LoadState>
      {composing && <PostComposer {...composing} brandId={brandId} onClose={() => setComposing(undefined)} />}
      {open === "times" && (
        <PostingTimesDialog
          brandId={brandId}
          accounts={known.filter(({ supportsPostingSchedule }) => supportsPostingSchedule)}
          onClose={close}
        />
      )}
      {open === "voice" && <BrandVoiceDialog brandId={brandId} accounts={known} onClose={close} />}
    </SocialLayout>
  );
}

interface PublishTabsProps {
  brandId: string;
  accounts: SocialPublishingAccount[];
  compose: (composing: Composing) => void;
}

function PublishTabs({ brandId, accounts, compose }: PublishTabsProps) {
  const actions = usePostActions(brandId, accounts, compose);
  const shared = { brandId, accounts, actions };
  const waiting = <LoadingPanel rows={4} />;
  // Creating these elements doesn't run the components: only the one looked up below is mounted.
  // Changing tabs unmounts the former one, and its local state goes with it.
  const tabs = {
    plan: <PlanTab brandId={brandId} accounts={accounts} compose={compose} waiting={waiting} />,
    queue: <QueueTab {...shared} onCreate={() => compose({})} />,
    calendar: <CalendarTab {...shared} compose={compose} waiting={waiting} />,
  };
  // The dialogs of the post actions stand beside the tab and not within it, so each tab can share
  // them.
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
      {tabs[usePublishTab()]}
      {actions.dialogs}
    </div>
  );
}
