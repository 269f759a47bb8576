import type { ReactNode } from "react";

export type ToastKind = "success" | "error" | "warning" | "info";
export type ToastPosition = "top-left" | "top-center" | "top-right" | "bottom-left" | "bottom-center" | "bottom-right";

export interface ToastOptions {
  closeButton?: boolean;
  action?: { label: string; onClick: () => void };
  /** Milliseconds until the toast closes by itself, or false to keep it. */
  autoClose?: number | false;
  hideProgressBar?: boolean;
  position?: ToastPosition;
  /**
   * A toast with the id of one that is shown only keeps that one for as long again. It is the text itself, unless the
   * toast has an `action`, which is for one record.
   */
  id?: string;
}

export interface Toast extends Required<Omit<ToastOptions, "action">> {
  message: ReactNode;
  kind: ToastKind;
  action?: ToastOptions["action"];
  /** How often it has come again while it was shown. */
  repeats: number;
}

let toasts: readonly Toast[] = [];
let count = 0;
const listeners = new Set<() => void>();

function replaceToasts(next: readonly Toast[]): void {
  toasts = next;
  for (const listener of listeners) listener();
}

/** Reports the outcome of an action; `ToastRegion` at the application's root draws it. Returns the toast's id. */
export function showToast(message: ReactNode, kind: ToastKind = "success", options: ToastOptions = {}): string {
  const { closeButton = true, autoClose = 5000, hideProgressBar = true, position = "bottom-center", action } = options;
  const { id = typeof message === "string" && !action ? message : `toast-${++count}` } = options;
  if (toasts.some((toast) => toast.id === id))
    replaceToasts(toasts.map((toast) => (toast.id === id ? { ...toast, repeats: toast.repeats + 1 } : toast)));
  else
    replaceToasts([
      ...toasts,
      { id, message, kind, closeButton, autoClose, hideProgressBar, position, action, repeats: 0 },
    ]);
  return id;
}

export function closeToast(id: string): void {
  replaceToasts(toasts.filter((toast) => toast.id !== id));
}

export const shownToasts = (): readonly Toast[] => toasts;

export function watchToasts(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
