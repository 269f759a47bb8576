import { createContext, type ReactNode } from "react";

/** Gives what names the browser's tab after a page. The frame provides it, since it knows the event and the product. */
export const PageTitleContext = createContext<(name: string) => ReactNode>(() => null);
