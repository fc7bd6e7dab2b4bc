// The library's worker starts itself. It is wrapped so that the page makes it, and can end it at any moment.
import "@/platform/recentFunctions";
import "pdfjs-dist/legacy/build/pdf.worker.mjs";
