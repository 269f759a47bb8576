/*
 * Renders conversations as a scrollable list of buttons, generic over the thread type so that
 * onOpen hands the caller's own full object back. It keeps no state: which row is open, what a
 * thread is called and what stands under the preview all come from the parent.
 */
import type { ReactNode } from "react";
import { useFormat } from "@/kernel/format/useFormat";
import { InlineAvatar } from "@/kit/display/InlineAvatar";

interface ThreadListProps<Thread> {
  threads: Thread[];
  /**
   * Compared with each thread's id to set aria-pressed, which the highlight follows too; when it
   * is undefined, no row is pressed.
   */
  openId?: string;
  onOpen: (thread: Thread) => void;
  nameOf: (thread: Thread) => string;
  /** What stands under the first lines. */
  notesOf: (thread: Thread) => ReactNode;
}

interface Listed {
  id: string;
  summary: string;
  reason: string;
  subject: string;
  lastActivityAt: string;
}

/** Conversations to choose from, beside the open one. */
export function ThreadList<Thread extends Listed>({
  threads,
  openId,
  onOpen,
  nameOf,
  notesOf,
}: ThreadListProps<Thread>) {
  const format = useFormat();
  return (
    <ul className="tw:divide-y tw:divide-line tw:overflow-y-auto tw:xl:max-h-[max(24rem,100dvh-28rem)]">
      {threads.map((thread) => {
        const name = nameOf(thread);
        // The first non-empty text wins, as || also skips empty strings: with no summary and the
        // reason "Refund", the row shows "Refund". When all three are empty, the preview line is
        // left out.
        const preview = thread.summary || thread.reason || thread.subject;
        return (
          <li key={thread.id}>
            <button
              type="button"
              aria-pressed={thread.id === openId}
              onClick={() => onOpen(thread)}
              className="tw:flex tw:w-full tw:items-start tw:gap-3 tw:p-3 tw:text-left tw:-outline-offset-2 tw:hover:bg-hover tw:aria-pressed:bg-accent-soft"
            >
              <InlineAvatar ariaHidden name={name} size={32} />
              <span className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-1">
                <span className="tw:flex tw:items-baseline tw:justify-between tw:gap-2">
                  <span className="tw:truncate tw:font-medium">{name}</span>
                  <span className="tw:shrink-0 tw:text-xs tw:text-ink-soft">
                    {format.relative(thread.lastActivityAt)}
                  </span>
                </span>
                {preview && <span className="tw:truncate tw:text-sm tw:text-ink-soft">{preview}</span>}
                {notesOf(thread)}
              </span>
            </button>
          </li>
        );
      })}
    </ul>
  );
}
