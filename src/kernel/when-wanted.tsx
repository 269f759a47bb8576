import { Suspense, useEffect, useEffectEvent, useState, type ComponentType, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { loadTexts } from "@/i18n/config";
import { afterPaint } from "@/kit/browser/after-paint";
import { useEscape } from "@/kit/browser/useEscape";
import { arrivalOf } from "@/kit/lazy-part";
import { showToast } from "@/kit/popups/toast";

interface Waiting {
  /** Shown until the code has come. */
  waiting?: ReactNode;
}

/**
 * A dialog or the like whose code comes once it is wanted, with the texts that only it needs. Without a connection it
 * says so and closes: the page behind it, with all that was typed there, stays, and the next try asks again. What can't
 * close waits for the connection.
 */
export function whenWanted<Props extends object>(load: () => Promise<ComponentType<Props>>, catalogues?: string[]) {
  let ready: ComponentType<Props> | undefined;
  async function prepare() {
    if (!ready) [ready] = await Promise.all([load(), catalogues && loadTexts(catalogues)]);
    return ready;
  }

  function WhenWanted({ waiting, ...props }: Props & Waiting) {
    const { t } = useTranslation();
    const [Wanted, setWanted] = useState(() => ready);
    const { onClose } = props as { onClose?: () => void };
    const fetchCode = useEffectEvent(() => (onClose ? prepare() : arrivalOf(prepare)));
    const giveUp = useEffectEvent(() => {
      showToast(t("networkError"), "error");
      onClose?.();
    });
    useEffect(() => {
      let isAwaited = true;
      fetchCode().then(
        (loaded) => setWanted(() => loaded),
        () => isAwaited && giveUp(),
      );
      // Whoever has called it off may have opened another dialog, which is to stay.
      return () => void (isAwaited = false);
    }, []);
    useEscape(!Wanted && !!onClose, () => onClose?.());
    return <Suspense fallback={waiting}>{Wanted ? <Wanted {...(props as unknown as Props)} /> : waiting}</Suspense>;
  }
  /** Fetches the code ahead, as when somebody points at the button. */
  return Object.assign(WhenWanted, { prepare });
}

/** Fetches the code as soon as the page is drawn: once it is wanted, the connection may be gone. */
export const useFetchedAhead = ({ prepare }: { prepare: () => Promise<unknown> }): void =>
  useEffect(() => afterPaint(() => void prepare().catch(() => {})), [prepare]);
