/**
 * Every address of the client, by folder. A page's route name is its file's name, or, where another page has that name,
 * what stands after ":". Nothing after ":" means that the page has no route name and is opened by its address.
 */
const folders = {
  '/pages/index/': ['index flash'],
  '/pages/login/': ['login dingtalkAuth: userQrScan:'],
  '/pages/home/': ['home more'],
  '/pages/user/': [
    'people setting identify faceIdentify identifyCardRegister forget register download passwordEdit',
    'personalEdit departModal contact certificate userQrCode addCert editCert certDetail applyVacation',
    'userDetail safePromise safePromisePreview safePromiseWritten safePromiseDatail violatePromise',
    'accountEdit userAdditionalFiles addFile mySignature',
  ],
  '/pages/common/': ['exit success'],
  '/pages/process/': ['formDetail common-task-detail:commonTaskDetail'],
  '/pages/annotation/': ['annotationList annotationDetail noticeList systemInfoList'],
  '/pages/check/draft/': ['draft'],
  '/pages/check/paper/': ['paper'],
  '/pages/check/designForm/': ['designForm'],
  '/pages/check/onlineForm/': ['onlineForm add:onlineFormAdd edit:onlineFormEdit onlineReport'],
  '/pages/supervise/': [
    'violateReportQrCode superviseList:supervise dSuperviseList:dSupervise superviseDetail',
    'superviseSummary superviseSubmission superviseTaskDetail releateCheck relevanceUnit releateDetail',
  ],
  '/pages/hiddentrouble/': ['hiddentrouble hiddentroubleDetail hiddentroubleSearch scanPlaceQr'],
  '/pages/checkTask/': [
    'checkTaskList checkTaskDetail dutyTaskDetail checkTaskSubmission scanCodeTask scanCodeSubmission',
    'checkRecordList scanCodeTaskDetail scanCodeMajorHazard majorHazardRecordList checkRecordDetail',
    'myCheckEquipmentList SafeProvement SafeProvementList SafeProvementDetail checkTaskDetailLearning',
    'HiddenCheckStatisticsList safeMeetingDetail written:checkTaskWritten',
    'hiddenTroubleReport:hiddenTroubleReportSimple',
  ],
  '/pages/activity/': [
    'myWaitProcess myTaskDetail myTaskHandle myTaskGraphic hiddenTroubleDtl processHisList processHistory',
    'myApplyProcessList myTaskHisGraphic',
  ],
  '/pages/report/': ['hiddentroubleReport'],
  '/pages/component/': ['chooseDepart chooseDepartSubmission choosePlace chooseUser chooseUserBatch qv-scancode:'],
  '/pages/draftBox/': ['draftList:draftBox'],
  '/pages/emengency/': [
    'emengencyPlaceList emengencyMiddle emengencySuppliesDetail emengencyList emengencySubmission',
    'drillPlanList drillPlanListDetail emengencyDetail organizationList organizationListDetail',
    'emengencyPlanList emengencyPlanDetail emengencyDrillPlanList emengencyDrillPlanDetail',
    'emengencyPlanFineReport emengencyDrillPlanFineReport emengencyOperationList',
  ],
  '/pages/training/': [
    'trainingList trainingDetail trainingAppoDetail middle myCourseRecord myAppointmentRecord',
    'attendance:trainingAttendance myTrainingRecord:attendance checkUserRecord userQrScan evaluation',
    'written joinTraining trainingAdd trainingRecordLicense trainingUpdate myCourseDetail',
    'trainingExamDetails trainingUploadPic courseVideo onlineTraining myExamRecord trainingStudent',
    'trainingExam LawStandardList LawStandardDtl',
  ],
  '/pages/quality/': [
    'middle:qualityAudit checkTasksList taskDetail submission qualityList qualityApplyVacation',
    'qualityDetail myWaitTask:qualityWaitTask myTaskDetail:qualityTaskDetail',
    'myTaskHandle:qualityTaskHandle taskGraphic:',
  ],
  '/pages/quality/myApplyVacation/': ['myApplyVacation'],
  '/pages/applyform/': [
    'highWork roadBlocking limitSpace fire liftLicense gas dailyPlanForecast violateReportForm blindDisk',
    'digWork electircUse zeroAccidentForm constructionSafetyPermit: constructionSafetyEntryApproval:',
  ],
  '/subPages/specialWork/': [
    'fireAddEdit:specialFireWork gasAddEdit:specialgasLicense fireDetail:specialFireWorkDetail',
    'highAddEdit highDetail blindAddEdit blindDetail blockAddEdit:specialBlockWork',
    'blockDetail:specialBlockWorkDetail digAddEdit:specialDigWork digDetail:specialDigWorkDel',
    'electricAddEdit:specialElectricWork electricDetail:specialElectricWorkDetail',
    'liftAddEdit:specialLiftWork liftDetail:specialLiftWorkDetail limitAddEdit:specialLimitWork',
    'limitZdAddEdit:specialLimitZdWork limitDetail:specialLimitWorkDetail',
    'limitZdDetail:specialLimitZdWorkDetail analyze measureConfirm safetyBriefing acceptSafetyBriefing',
    'acceptQrCodePage completionAcceptance specialWorkDetail processHandling',
  ],
  '/pages/dailyPlan/': [
    'taskMiddle:dailyPlan list:dailyPlanList listBegin:dailyPlanListBegin',
    'listForecast:dailyPlanListForecast middle:planMiddle middleBegin:planMiddleBegin workerSign',
    'written:dailyPlanWritten writtenBegin historyList historyMiddle historyMeasureListDtl mySignList',
    'mySignDetail listView planMeasureListBegin:',
  ],
  '/pages/customCheckTask/': [
    'checkTaskList:checkTask checkTaskDetail:customCheckTaskDetail specialCheckDetail',
    'dutyTaskList:dutyTask written:customCheckTaskWritten',
  ],
  '/pages/dangerWork/': [
    'middle:dangerWork highWorkList highWorkMiddle limitSpaceList limitSpaceMiddle fireLicenseMiddle',
    'fireLicenseList liftLicenseMiddle liftLicenseList gasLicenseMiddle gasLicenseList electircUseList',
    'digWorkList blindDiskList electircUseMiddle digWorkMiddle blindDiskMiddle roadBlockList',
  ],
  '/pages/systemManager/': ['middle:systemManager search userInfo'],
  '/subPages/dangerWorkPermit/': [
    'firePermit highPermit electricPermit liftPermit limitPermit blindPermit digPermit blockPermit',
  ],
  '/subPages/dangerWorkPermitRw/': [
    'firePermit:firePermitRw highPermit:highPermitRw electricPermit:electricPermitRw',
    'liftPermit:liftPermitRw limitPermit:limitPermitRw blindPermit:blindPermitRw digPermit:digPermitRw',
    'blockPermit:blockPermitRw',
  ],
  '/pages/dailyPlan/modules/planForm/': ['planForm'],
  '/pages/signature/': ['signature outsourcing outsourcingList outsourcingDetail'],
  '/pages/energyLocking/': [
    'energyLocking overhaulTasksAdd overhaulTasksList overhaulTasksDetail overhaulTasksHistorical',
    'waitLockList waitLockDetail lockedConfirmList lockedConfirmDetail underMaintenanceList',
    'underMaintenanceDetail waitUnlockList waitUnlockDetail electricityConfirmList',
    'electricityConfirmDetail unlockedConfirmList unlockedConfirmDetail',
    'completedList:energyLockingCompletedList completedDetail abnormalList abnormalDetail',
    'written:energyLockingWritten waitLockForm equipmentList equipmentDetail energyLockingList',
    'energyLockingDetail energyLockingHistorical temporarilyLockedAdd dataBoard:energyLockingDataBoard',
    'electricalEnergyList:energyLockingElectricalList electricalEnergyListDetail',
    'mechanicalEnergyList:energyLockingMechanicalList mechanicalEnergyListDetail',
  ],
  '/pages/accident/': ['accidentMiddle zeroAccidentList zeroAccidentDetail zeroAccidentAddEdit'],
  '/pages/co/': ['TcoSafetyEducationSignH5 ConstructionSafetyPermitDetail ConstructionSafetyEntryApprovalDetail'],
  '/pages/files/': ['filePreview'],
  '/pages/el/': [
    'allowLockedList allowLockedDetails lockingPointLockedList lockingPointLockedDetails',
    'lockConfirmationList lockConfirmationDetails agreePlaceBrandList agreePlaceBrandDetails',
    'startUnlockList startUnlockDetails allowUnlockList allowUnlockDetails lockingPointUnlockList',
    'lockingPointUnlockDetails recyclingBrandList recyclingBrandDetails agreeRecyclingBrandList',
    'agreeRecyclingBrandDetails completedList completedDetails abnormalityList abnormalityDetails',
    'mechanicalEnergyList mechanicalEnergyDetails:mechanicalEnergyDetail electricalEnergyList',
    'electricalEnergyDetails:electricalEnergyDetail electricalEnergyUnlockList',
    'electricalEnergyUnlockDetails mechanicalEnergyUnlockList mechanicalEnergyUnlockDetails',
    'checkTheListing maintenanceTaskList maintenanceTaskDetails myTasks myCreatedTasks historyTasks',
    'historyTasksDetails shiftChangeList:shiftChange shiftChangeDetails dataBoard bluetoothLock',
    'bluetoothLockConsole',
  ],
  '/pages/el/trialRun/': [
    'trialRunApplicationList trialRunApplicationDetails trialRunStartList trialRunStartDetails',
    'trialRunConfirmList trialRunConfirmDetails trialRunUnlockList trialRunUnlockElectricalDetails',
    'trialRunUnlockMechanicalDetails trialRunCompletedList trialRunCompletedDetails trialRunLockList',
    'trialRunLockElectricalDetails trialRunLockMechanicalDetails trialRunEndList trialRunEndDetails',
    'trialRunDetails',
  ],
} as const

/**
 * The types below are computed from the table itself, so a page added there becomes a valid route
 * without a second list to keep. This needs the table's `as const`: without it each line would be
 * a plain string, and any text would pass as a route name.
 */
type Folder = keyof typeof folders
/**
 * Cuts a line at its first space and goes on with the rest: 'index flash' becomes 'index' |
 * 'flash'. Entries must be parted by exactly one space, since a second one would yield an empty
 * entry, here as in the loop below.
 */
type Words<Line> = Line extends `${infer Word} ${infer Rest}` ? Word | Words<Rest> : Line
/**
 * `[number]` takes the lines of a folder together as a union, and `Words` splits each of them. For
 * '/pages/login/' this gives 'login' | 'dingtalkAuth:' | 'userQrScan:', with the colons still in
 * place.
 */
type Entry<F extends Folder> = Words<(typeof folders)[F][number]>
/**
 * What stands before the colon, or the whole entry if it has none: 'list:dailyPlanList' gives
 * 'list', 'home' gives 'home'.
 */
type FileOf<E> = E extends `${infer File}:${string}` ? File : E
/**
 * What stands after the colon, or the file's name if there is none. 'userQrScan:' gives '', the
 * mark of a page without a route name.
 */
type NameOf<E> = E extends `${string}:${infer Name}` ? Name : E

/**
 * The '' of nameless pages is taken out, or an empty text would pass as a route name. Two pages
 * with the same name melt into one member of the union without a type error; the uniqueness test
 * is what notices them.
 */
export type RouteName = Exclude<NameOf<Entry<Folder>>, ''>
/**
 * Builds the addresses folder by folder and then joins them, so that each folder is paired with
 * its own files only. Combining all folders with all files would also admit '/pages/index/login',
 * which is no page.
 */
export type PagePath = { [F in Folder]: `${F}${FileOf<Entry<F>> & string}` }[Folder]
/** What can be opened: a route name, or a page's address with or without a query. */
export type Route = RouteName | PagePath | `/${string}?${string}`

/** The address of each route name. */
const addresses = new Map<string, string>()
/** The route name of each address, '' where it has none. */
const names = new Map<string, string>()

// Fills both maps once, when the module loads, so they are complete before an importer can ask. It
// takes the entries apart by the same rules as the types above; a change to the notation has to be
// made in both.
for (const [folder, lines] of Object.entries(folders)) {
  for (const entry of lines.flatMap((line) => line.split(' '))) {
    // The default applies only where there is no colon. 'home' splits into one part and is named
    // 'home', while 'userQrScan:' splits into 'userQrScan' and '', and the '' is kept.
    const [file, name = file] = entry.split(':')
    // Nameless pages are entered too, with '', because `isPage` and `pagePath` recognise an
    // address by its key in this map.
    names.set(folder + file, name)
    // Without the check, '' would become a key and `pagePath('')` would lead to a page. If a name
    // occurs twice, the later entry wins and the earlier page can be reached by its address only.
    if (name) addresses.set(name, folder + file)
  }
}

/**
 * Compares the bare address exactly, so a query must be cut off first, as `isRoute` does.
 */
export const isPage = (path: string) => names.has(path)
/**
 * '' has two meanings here: the page has no route name, or there is no such page. `isPage` tells
 * them apart.
 */
export const routeName = (path: string) => (names.get(path) ?? '') as RouteName | ''
/**
 * A new array in the order of the table, nameless pages included; changing it leaves the map as it
 * is.
 */
export const allPages = () => [...names.keys()]

/** Whether a text from outside, such as a menu's or a code's, names a page. */
export const isRoute = (text: string): text is Route => !!pagePath(text.split('?')[0]!)

/** The address that a route name or an address leads to; undefined if there is no such page. */
export function pagePath(target: string): string | undefined {
  // The leading slash decides which map is asked. 'checkTask' is looked up as a name and gives
  // '/pages/customCheckTask/checkTaskList', whatever folder has a similar name;
  // '/pages/login/userQrScan' is returned as it is. An address with a query matches no key and
  // gives undefined, although `Route` allows it, so callers pass only the part before the "?".
  return target.startsWith('/') ? (isPage(target) ? target : undefined) : addresses.get(target)
}
