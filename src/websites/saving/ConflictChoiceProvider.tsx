/*
 * Shows one dialog in which the user chooses between their own version and a colleague's, and
 * hands the choice back as a promise. A write calls askChoice and waits until a button, closing
 * the dialog or an unmount settles it through `answer`. The context also carries the reload counts
 * and the own saves, so all that stands below the provider shares them.
 */
import { createContext, use, useCallback, useEffect, useMemo, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { trackOwnSaves } from "./own-saves";
import type { ConflictAnswer, ConflictSubject } from "./versioned-write";

interface Choices {
  /** For `versionedWrite`. */
  askChoice: (subject: ConflictSubject) => Promise<ConflictAnswer>;
  /** Makes the editor of this record ("page:7") start again from the cached one. */
  markReloaded: (recordKey: string) => void;
  /** How often that was asked for. An editor has its count in its `key`. */
  reloadTokens: Readonly<Record<string, number>>;
  ownSaves: ReturnType<typeof trackOwnSaves>;
}

const ChoicesContext = createContext<Choices | null>(null);

export function useConflictChoice(): Choices {
  const choices = use(ChoicesContext);
  if (!choices) throw new Error("The website editor's pieces stand in a ConflictChoiceProvider.");
  return choices;
}

interface Question {
  subject: ConflictSubject;
  answer: (choice: ConflictAnswer) => void;
}

/** Asks whose version counts, for every write in the website editor. */
export function ConflictChoiceProvider({ children }: { children: ReactNode }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "conflict" });
  // The ref lets `answer` reach the waiting question without depending on state, so it stays the
  // same function across renders. The state beside it draws the dialog.
  const open = useRef<Question>(undefined);
  const [question, setQuestion] = useState<Question>();
  // The function is passed and not called, so React keeps one tracker for the provider's whole
  // life.
  const [ownSaves] = useState(trackOwnSaves);
  const [reloadTokens, setReloadTokens] = useState<Record<string, number>>({});

  const answer = useCallback((choice: ConflictAnswer) => {
    open.current?.answer(choice);
    open.current = undefined;
    setQuestion(undefined);
  }, []);
  // Without this, a write still waiting at the unmount would never get its answer.
  useEffect(() => () => answer("dismiss"), [answer]);

  const choices = useMemo(
    () => ({
      askChoice(subject: ConflictSubject) {
        // An earlier question is dismissed before its resolver is overwritten, or its write would
        // wait forever.
        answer("dismiss");
        return new Promise<ConflictAnswer>((resolve) => {
          open.current = { subject, answer: resolve };
          setQuestion(open.current);
        });
      },
      // The first call for "page:7" gives 1, the next 2; a changed `key` makes React mount that
      // editor anew.
      markReloaded: (key: string) => setReloadTokens((tokens) => ({ ...tokens, [key]: (tokens[key] ?? 0) + 1 })),
      reloadTokens,
      ownSaves,
    }),
    [answer, reloadTokens, ownSaves],
  );

  return (
    <ChoicesContext value={choices}>
      {children}
      {question && (
        <BaseModal
          isOpen
          title={t("title")}
          onClose={() => answer("dismiss")}
          actions={
            <>
              <Button variant="tertiary" onClick={() => answer("reload")}>
                {t("reload")}
              </Button>
              <Button data-confirms onClick={() => answer("keep")}>
                {t("keep")}
              </Button>
            </>
          }
        >
          <p>{t(`body.${question.subject}`)}</p>
          <p>{t("explain")}</p>
        </BaseModal>
      )}
    </ChoicesContext>
  );
}
