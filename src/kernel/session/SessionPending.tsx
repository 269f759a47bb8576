/*
 * Fills the page while the session is in doubt: a loader during the first check, and a message
 * once the store marks the server as unreachable. The message sends FETCH_SESSION again by timer,
 * on the browser's "online" event and on a click, and goes away when the reducer's next answer
 * clears the mark.
 */
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { WingsMark } from "@/kit/icons/WingsMark";
import { dismissBootLoader } from "../boot-loader";
import { useIsOnline } from "../cache/useIsOnline";
import { PreLoader } from "../frame/PreLoader";
import { useAppDispatch, useAppSelector } from "../store/store";
import { FETCH_SESSION } from "./session-actions";

const RETRY_MS = 10_000;

/** Stands in for a page until it is known who is signed in. */
export function SessionPending() {
  return useAppSelector((state) => state.auth.unreachable) ? <ServerUnreachable /> : <PreLoader />;
}

// Part of the first page: when this is needed, nothing more may be loadable.
function ServerUnreachable() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  // The start of a check leaves `unreachable` as it is, so the message stays during a retry and
  // just the button shows progress.
  const isChecking = useAppSelector((state) => state.loading.has("FETCH_SESSION"));
  const isOnline = useIsOnline();

  useEffect(dismissBootLoader, []);
  useEffect(() => {
    // A retry during a running check joins it, so timer, event and button may overlap without a
    // second request.
    const retry = () => void dispatch(FETCH_SESSION({ hideError: true }));
    const timer = setInterval(retry, RETRY_MS);
    window.addEventListener("online", retry);
    return () => {
      clearInterval(timer);
      window.removeEventListener("online", retry);
    };
  }, [dispatch]);

  return (
    <div role="alert" className="tw:grid tw:min-h-[70vh] tw:place-items-center tw:p-6">
      <div className="tw:flex tw:max-w-sm tw:flex-col tw:items-center tw:gap-2 tw:text-center">
        <WingsMark showPeachBar={false} className="tw:mb-3 tw:w-14" />
        <h1 className="tw:text-xl tw:font-semibold">{t("session.unreachableTitle")}</h1>
        <p className="tw:mb-3 tw:text-ink-soft">{t(isOnline ? "session.unreachableBody" : "session.offlineBody")}</p>
        <Button isLoading={isChecking} onClick={() => void dispatch(FETCH_SESSION({ hideError: true }))}>
          {t("tryAgain")}
        </Button>
      </div>
    </div>
  );
}
