/*
 * Lists the messages of the workspace's event and decides which dialog lies over the list. The
 * infinite query brings the pages, which are joined into one array for the rows and for the test
 * of emptiness. Three pieces of state each mount a dialog: the composing flag, the id of the
 * opened message and the chosen person. The last two lead to one another, from a message to one of
 * its people and from there to another message. Whoever can't send gets the same list without the
 * button for a new message.
 */
import { useInfiniteQuery, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { workspaceMessagesWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { ComposeDialog } from "./ComposeDialog";
import { MessageDialog } from "./MessageDialog";
import { MessageRow } from "./MessageRow";
import { composeOptionsQuery, messageListQuery } from "./messages";
import { PersonMessagesDialog } from "./PersonMessagesDialog";
import { useMessagingLabels } from "./useMessagingLabels";

/** What the people at work were sent, and will be. */
export function MessagesSection() {
  const { t, when } = useMessagingLabels();
  const { eventId, canManage: canSend } = useWorkspace();
  const list = useInfiniteQuery(messageListQuery(eventId));
  // Before the first answer this is an empty array. Afterwards the rows keep the order of the
  // pages, so those of page 2 follow those of page 1.
  const messages = list.data?.pages.flatMap((page) => page.messages) ?? [];
  // Each page carries a time zone, but the first one's serves for all rows, so that their times
  // can be compared.
  const timezone = list.data?.pages[0]?.timezone;
  const [isComposing, setComposing] = useState(false);
  const opened = useOpenRecord("message");
  // The name is kept with the key, so that the person's dialog has a title before its own query
  // has answered.
  const [person, setPerson] = useState<{ key: string; name: string }>();
  const { anchors } = workspaceMessagesWalkthrough;
  // Read ahead, so that the form opens at once.
  useQuery({ ...composeOptionsQuery(eventId), enabled: canSend });
  // An empty first page counts as data, too, so the walkthrough is also enabled over the empty
  // state.
  useWalkthrough(workspaceMessagesWalkthrough, { enabled: !!list.data });

  // Gives false to whoever can't send, which React draws as nothing. The header calls it without a
  // variant, the empty state with the quieter one.
  const newButton = (variant?: "tertiary") =>
    canSend && (
      <Button variant={variant} startIcon={<Icon name="send" />} onClick={() => setComposing(true)}>
        {t("list.new")}
      </Button>
    );
  return (
    <DashboardSectionShell
      title={t("list.title")}
      subtitle={t("list.subtitle")}
      walkthroughId={anchors.header}
      actions={canSend && <span data-walkthrough={anchors.new}>{newButton()}</span>}
    >
      <LoadState
        of={list}
        isEmpty={() => !messages.length}
        empty={
          <EmptyState
            iconName="messaging"
            title={t("list.emptyTitle")}
            description={t(canSend ? "list.emptyBody" : "list.emptyBodyReadOnly")}
            actions={newButton("tertiary")}
          />
        }
      >
        {() => (
          <ul
            aria-label={t("list.title")}
            data-walkthrough={anchors.list}
            className="tw:divide-y tw:divide-line tw:overflow-hidden tw:rounded-card tw:border tw:border-line tw:bg-surface"
          >
            {messages.map((message) => (
              <MessageRow
                key={message.id}
                message={message}
                when={(moment) => when(moment, timezone)}
                onOpen={() => opened.open(message.id)}
              />
            ))}
          </ul>
        )}
      </LoadState>
      {list.hasNextPage && (
        <Button
          variant="tertiary"
          className="tw:self-center"
          isLoading={list.isFetchingNextPage}
          onClick={() => void list.fetchNextPage()}
        >
          {t("list.more")}
        </Button>
      )}
      {isComposing && <ComposeDialog onClose={() => setComposing(false)} />}
      {opened.id && (
        <MessageDialog
          messageId={opened.id}
          canSend={canSend}
          onClose={opened.close}
          onOpenPerson={(key, name) => setPerson({ key, name })}
        />
      )}
      {person && (
        <PersonMessagesDialog
          personKey={person.key}
          name={person.name}
          onClose={() => setPerson(undefined)}
          onOpenMessage={(id) => {
            // The message dialog stays mounted beneath the person's, as its id was never cleared.
            // Closing the upper one and changing that id leaves just the chosen message open.
            setPerson(undefined);
            opened.open(id);
          }}
        />
      )}
    </DashboardSectionShell>
  );
}
