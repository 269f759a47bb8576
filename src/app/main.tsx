import "./main.css";
import { createRoot } from "react-dom/client";
import { Button } from "@/kit/Button";

createRoot(document.getElementById("app")!).render(<Button>Hello</Button>);
