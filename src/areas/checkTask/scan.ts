import { checkPlace, scanThen } from '@/areas/scan/scanContent'
import { tip } from '@/kit/action/tip'

/** Scans the next place or equipment. Its code is taken as it is, and from the camera only: the checker is there. */
export const handleScan = () => scanThen((code) => tip.busy('加载中...', checkPlace(code)), { onlyFromCamera: true })
