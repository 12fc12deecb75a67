// The state of the network: the shared object "networkInfo", which netkeeper creates and writes field by field.
// Everybody else asks DeviceLib.h.
#pragma once
#include <atomic>
#include <cstddef>
#include <cstdint>
#include "ProcessLock.h"

// A number that several threads and processes read and write. A copy of the record is not a consistent snapshot.
template <class T>
struct SharedField : std::atomic<T> {
    static_assert(std::atomic<T>::is_always_lock_free && sizeof(std::atomic<T>) == sizeof(T));

    SharedField() = default;
    SharedField(T value) : std::atomic<T>(value) {}
    SharedField(const SharedField& other) : std::atomic<T>(other.load()) {}

    SharedField& operator=(const SharedField& other)
    {
        this->store(other.load());
        return *this;
    }

    using std::atomic<T>::operator=;
};
using SharedInt = SharedField<int32_t>;
using SharedAddress = SharedField<uint32_t>;    // network order

struct NetworkInfo {
    SharedAddress ownerTask;                                        //   0
    uint8_t mac[12];                                                //   4 address in the first 6
    SharedInt ipv4State, ipv6State;                                 //  16 -1 released, 0 none, 1 no address, 2 in use
    SharedInt wanType;                                              //  24 0 DHCP, 1 PPPoE, 2 static
    SharedInt ipv6WanType;                                          //  28 0 DHCPv6, 1 static
    SharedInt ipMode;                                               //  32 0 IPv4 only, 1 IPv6 only, 2 both
    SharedInt ipv6Conflict, link, ipv4Conflict;                     //  36
    SharedAddress ipv4Address, netmask, gateway, dns1, dns2;        //  48 network order; 0xffffffff unknown
    SharedInt bridgeMode;                                           //  68
    SharedInt reserved72[2];
    SharedInt timeFlag, timeOffsetA, timeOffsetB;                   //  80 seconds
    SharedInt reserved92;
    SharedInt ipv6View;                                             //  96
    SharedInt vlanEnable, vlanId, vlanCfi, vlanPriority, qos;       // 100
    SharedInt ipv6Prefix;                                           // 120
    uint8_t ipv6Address[16], ipv6Mask[16], ipv6Gateway[16], ipv6Dns1[16], ipv6Dns2[16];  // 124
    SharedInt pcVlanEnable, pcVlanId, pcVlanCfi, pcVlanPriority;    // 204
};
static_assert(sizeof(NetworkInfo) == 220 && offsetof(NetworkInfo, ipv4Address) == 48 &&
              offsetof(NetworkInfo, ipv6Address) == 124 && offsetof(NetworkInfo, pcVlanEnable) == 204);

// Local time is the clock plus timeOffsetA and timeOffsetB. To change one of the three, hold this lock until all three
// are consistent again.
struct ClockLock : ProcessLock {
    ClockLock() : ProcessLock("Clock") {}
};
