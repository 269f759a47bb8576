/*
 * Offers ways to begin a message: blank, with `askOrin` set, or from a saved template; given
 * `onPick`, it only lets a template be chosen for the caller. Search text and page number form a
 * request, the request is part of the query's key, and the rows that come back become cards. Tiles
 * and cards all feed one shared write, which fetches the chosen template in full before passing it
 * on, and which has `onClose` as its success handler. The buttons at the end hold a channel in
 * state and mount the dialog only while one is set.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { Pagination } from "@/kit/table/Pagination";
import { useMessagingPaths } from "../design-editor-slot";
import type { Channel, MessagingTemplate } from "../messaging-records";
import { useNewMessageActions } from "../campaign-service";
import { fetchTemplate, templatesQuery } from "./template-service";
import { TemplateCard, TemplateGrid } from "./TemplateCard";

/**
 * Serves both as the size asked for and as the divisor for the page count, so the two can't drift
 * apart: 25 matches give Math.ceil(25 / 12) = 3 pages, while 12 or fewer draw no pagination.
 */
const PAGE_SIZE = 12;

interface TemplatePickerDialogProps {
  brandId: string;
  eventId?: string;
  channel: Channel;
  onClose: () => void;
  /** With it the dialog starts no message, and only hands the template over. */
  onPick?: (template: MessagingTemplate) => void;
  /** Something is written already, which the template would replace. */
  isReplacing?: boolean;
}

export function TemplatePickerDialog(props: TemplatePickerDialogProps) {
  const { brandId, eventId, channel, onClose, onPick, isReplacing } = props;
  const { t } = useTranslation("messaging");
  // Text and page share one state so that a new search goes back to page 1 in the same update.
  // Otherwise someone on page 3 who narrows the search to five matches would ask for a page past
  // the end.
  const [{ typed, page }, setPlace] = useState({ typed: "", page: 1 });
  // Only the search text waits for the debounce; the page counts at once. Trimming comes first, so
  // a trailing space doesn't change the request.
  const request = {
    page,
    pageSize: PAGE_SIZE,
    search: useDebouncedValue(typed.trim(), 300),
    filters: { show: channel },
  };
  const source = templatesQuery(brandId, eventId);
  // With the request in the key, each mix of page, search and channel is cached apart. The rows
  // shown before stay as placeholder data while the next ones load, so paging doesn't empty the
  // grid.
  const templates = useQuery({
    queryKey: [...source.key, request],
    queryFn: ({ signal }) => source.fetchPage(request, signal),
    placeholderData: keepPreviousData,
  });
  const { blank, fromTemplate } = useNewMessageActions(brandId, eventId);
  // One write for every choice: `pendingInput` marks the tile or card that was pressed, and
  // `isPending` disables them all until it ends.
  const choose = useWrite({
    // A string is one of the two tiles, anything else is a row of the list. `onPick` isn't
    // awaited, so the write doesn't wait for work that it starts.
    async write(choice: "blank" | "orin" | MessagingTemplate) {
      if (typeof choice === "string") await blank(channel, { askOrin: choice === "orin" });
      else if (onPick) onPick(await fetchTemplate(brandId, choice.id));
      else await fromTemplate(await fetchTemplate(brandId, choice.id));
    },
    confirm: isReplacing
      ? {
          title: t("picker.replaceTitle"),
          message: t("picker.replaceMessage"),
          confirmLabel: t("picker.replace"),
          tone: "danger",
        }
      : undefined,
    failure: t("newMessage.failed"),
    onSuccess: onClose,
  });

  const tile = (choice: "blank" | "orin", hint: string) => (
    <SelectableTile
      data-confirms
      aria-pressed={undefined}
      aria-busy={choose.pendingInput === choice}
      disabled={choose.isPending}
      className="tw:items-start tw:gap-3"
      onClick={() => choose.start(choice)}
    >
      <Icon name={choice === "orin" ? "sparkle" : "edit"} size={20} />
      <span>
        <span className="tw:block tw:font-semibold">{t(`picker.${choice}`)}</span>
        <span className="tw:text-sm tw:text-ink-soft">{hint}</span>
      </span>
    </SelectableTile>
  );
  // The "orin" tile is drawn for e-mail only, so a text message is started from here with
  // `askOrin` false.
  const isEmail = channel === "email";
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t(onPick ? "picker.titlePick" : isEmail ? "picker.titleEmail" : "picker.titleSms")}
      onClose={onClose}
      additionalContent={choose.dialog}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {!onPick && (
          <>
            <div className="tw:flex tw:gap-3 tw:max-sm:flex-col">
              {tile("blank", t(isEmail ? "picker.blankEmailHint" : "picker.blankSmsHint"))}
              {isEmail && tile("orin", t("picker.orinHint"))}
            </div>
            <h3 className="tw:text-base tw:font-semibold">{t("picker.templates")}</h3>
          </>
        )}
        <SearchInput
          value={typed}
          placeholder={t("templates.search")}
          onChange={(text) => setPlace({ typed: text, page: 1 })}
        />
        <LoadState
          of={templates}
          failedTitle={t("templates.loadFailed")}
          isEmpty={({ rows }) => !rows.length}
          empty={<EmptyState title={t("templates.noMatches")} />}
        >
          {({ rows, total }) => (
            <>
              <TemplateGrid>
                {rows.map((template) => (
                  <TemplateCard
                    key={template.id}
                    template={template}
                    busy={choose.pendingInput === template}
                    disabled={choose.isPending}
                    onUse={() => choose.start(template)}
                  />
                ))}
              </TemplateGrid>
              {!!total && total > PAGE_SIZE && (
                <Pagination
                  current={page}
                  total={Math.ceil(total / PAGE_SIZE)}
                  onChange={(next) => setPlace({ typed, page: next })}
                />
              )}
            </>
          )}
        </LoadState>
      </div>
    </BaseModal>
  );
}

export function NewMessageButtons({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "newMessage" });
  const { event } = useMessagingPaths(brandId);
  // Both the open flag and the choice: undefined means closed. Closing unmounts the dialog, so its
  // search and page start afresh next time.
  const [channel, setChannel] = useState<Channel>();
  return (
    <div data-walkthrough="messaging-suite-new-message" className="tw:flex tw:gap-2">
      <SecondaryActions actions={[{ label: t("sms"), onClick: () => setChannel("sms") }]} />
      <Button startIcon={<Icon name="plus" />} onClick={() => setChannel("email")}>
        {t("email")}
      </Button>
      {channel && (
        <TemplatePickerDialog
          brandId={brandId}
          eventId={event?.id}
          channel={channel}
          onClose={() => setChannel(undefined)}
        />
      )}
    </div>
  );
}
