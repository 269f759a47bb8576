import { lockPageScroll } from "../dialogs/scroll-lock";

const releases: (() => void)[] = [];

/** Keeps the page still until every lock has been lifted, the modals' included. */
export const lockAppScroll = (): void => void releases.push(lockPageScroll());

export const unlockAppScroll = (): void => releases.pop()?.();
